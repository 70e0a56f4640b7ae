const SECOND_MS = 1000;
const MINUTE_MS = 60 * SECOND_MS;

/** How long the indexing of a source waits, and for what. */
export const SourceSyncTimings = {
  /** While the source plays: how often that is looked at. */
  playbackRecheckMs: MINUTE_MS,
  longestPlaybackWaitMs: 120 * MINUTE_MS,
  /** After the source stopped playing on this device. */
  recheckAfterPlaybackMs: 5 * SECOND_MS,
  activePlaybacksLimitMs: 10 * SECOND_MS,
  /** After a change on another device, so that not all devices ask the provider at once. */
  remoteChangeDelayMs: 2 * MINUTE_MS,
  remoteChangeExtraMs: 4 * MINUTE_MS,
} as const;
