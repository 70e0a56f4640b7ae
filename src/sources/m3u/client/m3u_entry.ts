import type { Address } from '../../../platform/address/address.ts';
import type { MediaKind } from '../../offer/media_kind.ts';

/** A channel, film or episode of a playlist. */
export interface M3uEntry {
  readonly title: string;
  readonly url: Address;
  /** Its address as earlier versions read it, where that differs: ids of channels are made from it. */
  readonly writtenUrl?: Address;
  readonly kind: MediaKind;
  readonly group?: string;
  readonly logo?: Address;
  readonly tvgId?: string;
  readonly tvgName?: string;
  readonly channelNumber?: number;
  readonly catchupType?: string;
  readonly catchupDays?: number;
  readonly catchupSource?: string;
  /** The group as earlier versions read it, where that differs: what people hide and order hangs on it. */
  readonly groupKey?: string;
}

/** An entry whose address and kind are still to come. */
export type M3uEntryDraft = { -readonly [Field in keyof M3uEntry]: M3uEntry[Field] };
