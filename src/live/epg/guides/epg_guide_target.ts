import type { Address } from '../../../platform/address/address.ts';

/** One guide to download. */
export interface EpgGuideTarget {
  /** Of the guide. */
  readonly id: string;
  readonly url: Address;
  /** The source that the guide belongs to; a guide with an address of its own has none. */
  readonly sourceId?: string;
  readonly label: string;
}
