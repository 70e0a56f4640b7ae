/** A step of the synchronisation that did not succeed. What it settled before stays settled. */
export abstract class SyncFailure extends Error {}

export type SyncServerFailureMessage =
  | 'sync push failed'
  | 'sync pull failed'
  | 'sync snapshot did not terminate';

/** In the exchange with the backend. */
export class SyncServerFailure extends SyncFailure {
  override readonly name = 'SyncServerFailure';

  constructor(message: SyncServerFailureMessage, cause?: unknown) {
    super(message, { cause });
  }
}

/** In the queue on this device. */
export class SyncLocalFailure extends SyncFailure {
  override readonly name = 'SyncLocalFailure';
}
