import type { MediaKind } from '../../app/enumerations/sources.ts';
import type { Address } from '../../platform/address/address.ts';

/** What an "#EXTINF" line says of the address that follows it. */
export interface M3uEntryDetails {
  readonly title: string;
  readonly group?: string;
  readonly logo?: Address;
  readonly tvgId?: string;
  readonly tvgName?: string;
  readonly channelNumber?: number;
  readonly catchupType?: string;
  readonly catchupDays?: number;
  readonly catchupSource?: string;
}

/** A channel, film or episode of a playlist. */
export interface M3uEntry extends M3uEntryDetails {
  readonly url: Address;
  readonly kind: MediaKind;
}
