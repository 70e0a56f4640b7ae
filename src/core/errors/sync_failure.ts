/**
 * A step of the synchronisation failed: "sync pull failed", say. Steps answer it instead of throwing
 * it; the cause is what went wrong.
 */
export abstract class SyncFailure extends Error {}

/** In the exchange with the backend. */
export class SyncServerFailure extends SyncFailure {
  override readonly name = 'SyncServerFailure';
}

/** In the queue on this device. */
export class SyncLocalFailure extends SyncFailure {
  override readonly name = 'SyncLocalFailure';
}
