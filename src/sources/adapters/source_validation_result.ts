/** The answer of a check. A source that can't be used is an answer too, never an error. */
export interface SourceValidationResult {
  readonly ok: boolean;
  /** For developers: why it failed. */
  readonly message?: string;
  readonly latencyMs?: number;
  readonly channelCount?: number;
  /** Films or series were found. */
  readonly hasVod?: boolean;
  readonly errorCode?: string;
  /** The guide that the playlist itself names. */
  readonly guideUrl?: string;
  readonly maxConnections?: number;
  readonly activeConnections?: number;
}
