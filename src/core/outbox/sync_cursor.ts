/** How far this device has read the backend's feed of changes. Only the backend understands it. */
export class SyncCursor {
  static readonly initial = new SyncCursor();

  constructor(readonly value?: string) {}

  /** Nothing was read yet. */
  get isInitial(): boolean {
    return !this.value;
  }

  toString(): string {
    return `SyncCursor(${this.isInitial ? 'initial' : 'set'})`;
  }
}
