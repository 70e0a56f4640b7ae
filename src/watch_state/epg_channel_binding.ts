/** A live channel that somebody pinned to a channel of a guide. */
export interface EpgChannelBinding {
  readonly channelId: string;
  readonly guideId: string;
  readonly guideChannelKey: string;
  /** Without it the binding stays on this device. */
  readonly sourceId?: string;
  /** The live channel's name and group find it when its playlist gives it another id. The backend has neither. */
  readonly channelName?: string;
  readonly groupName?: string;
}
