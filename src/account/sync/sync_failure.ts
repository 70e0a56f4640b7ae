export type SyncFailureMessage =
  | 'sync push failed'
  | 'sync pull failed'
  | 'sync snapshot did not terminate';

/** A step of a sync cycle that did not succeed. What it settled before stays settled. */
export class SyncFailure extends Error {
  override readonly name = 'SyncFailure';

  constructor(message: SyncFailureMessage, cause?: unknown) {
    super(message, { cause });
  }
}
