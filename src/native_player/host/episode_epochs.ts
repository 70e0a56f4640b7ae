/** Numbers the episodes of one session, so that news of one are not taken for news of another. */
export class EpisodeEpochs<Episode> {
  private current = 0;
  private lastIssued = 0;
  private handedOut: { readonly epoch: number; readonly episode: Episode } | undefined;

  /** What the native player was given and may go on to; it plays once news of it come. */
  get pending(): Episode | undefined {
    return this.handedOut?.episode;
  }

  issue(episode: Episode): number {
    this.handedOut = { epoch: ++this.lastIssued, episode };
    return this.lastIssued;
  }

  /** The episode that begins with this piece of news, if one does. */
  begin(epoch: number | undefined): Episode | undefined {
    if (epoch === undefined || this.handedOut?.epoch !== epoch) return undefined;
    return this.beginPending();
  }

  beginPending(): Episode | undefined {
    const begun = this.handedOut;
    this.handedOut = undefined;
    if (begun) this.current = begun.epoch;
    return begun?.episode;
  }

  dropPending(): void {
    this.handedOut = undefined;
  }

  /** Without a number the news are of whatever plays. */
  isCurrent(epoch: number | undefined): boolean {
    return epoch === undefined || epoch === this.current;
  }
}
