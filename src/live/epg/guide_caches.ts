/** What the app remembers of its stored guides. */
export class GuideCaches {
  /** The time that the data of each guide are from. */
  readonly updatedAt = new Map<string, Date>();

  /** A guide has new data: all that was derived from the old is gone. */
  stored(guideId: string, updatedAt: Date): void {
    this.forget(guideId);
    this.updatedAt.set(guideId, updatedAt);
  }

  forget(guideId: string): void {
    this.updatedAt.delete(guideId);
  }

  clear(): void {
    this.updatedAt.clear();
  }
}
