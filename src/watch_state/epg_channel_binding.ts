/** A live channel that somebody pinned to a channel of a guide. */
export interface EpgChannelBinding {
  readonly channelId: string;
  readonly guideId: string;
  readonly guideChannelKey: string;
  /** Without it the binding stays on this device. */
  readonly sourceId?: string;
}
