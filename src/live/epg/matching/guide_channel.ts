/** A channel of a guide. */
export interface GuideChannel {
  readonly guideId: string;
  /** The guide's own id of it. */
  readonly channelKey: string;
}

/** For maps: guides may use the same ids. */
export function guideChannelId({ guideId, channelKey }: GuideChannel): string {
  return `${guideId}\0${channelKey}`;
}
