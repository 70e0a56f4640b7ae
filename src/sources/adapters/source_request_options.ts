/** How a source is asked. */
export interface SourceRequestOptions {
  readonly userAgent: string;
  /** For each waiting step of a request. */
  readonly timeoutMs: number;
  /** Whose channels those are that are read with these options. */
  readonly sourceId?: string;
  readonly sourceName?: string;
}

export const SourceRequestOptions = {
  forSource(
    { userAgent, timeoutMs }: SourceRequestOptions,
    sourceId: string,
    sourceName: string,
  ): SourceRequestOptions {
    return { userAgent, timeoutMs, sourceId, sourceName };
  },
};
