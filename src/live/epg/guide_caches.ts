interface StoredGuide {
  readonly updatedAt: Date;
  /** Programmes that the last refresh left out. */
  readonly droppedCount: number;
}

/** What the app remembers of its stored guides. */
export class GuideCaches {
  /** Of the data of each guide. */
  readonly updatedAt = new Map<string, Date>();
  readonly droppedCounts = new Map<string, number>();

  /** A guide has new data: what was derived from the old is gone. */
  stored(guideId: string, { updatedAt, droppedCount }: StoredGuide): void {
    this.forget(guideId);
    this.updatedAt.set(guideId, updatedAt);
    if (droppedCount > 0) this.droppedCounts.set(guideId, droppedCount);
  }

  forget(guideId: string): void {
    this.updatedAt.delete(guideId);
    this.droppedCounts.delete(guideId);
  }

  clear(): void {
    this.updatedAt.clear();
    this.droppedCounts.clear();
  }
}
