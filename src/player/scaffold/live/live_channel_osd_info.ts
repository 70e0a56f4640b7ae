/** What is shown of the channel that plays. */
export interface LiveChannelOsdInfo {
  readonly channelName: string;
  readonly logoUrl?: string;
  readonly nowTitle?: string;
  readonly nowStart?: Date;
  readonly nowEnd?: Date;
  readonly nextTitle?: string;
  readonly channelId: string;
  readonly isFavorite: boolean;
  /** From 1 to 9999. */
  readonly channelNumber?: number;
  readonly groupTitle: string;
}
