/** A step of the synchronisation failed. Steps answer it instead of throwing it. */
export abstract class SyncFailure extends Error {}

/** In the exchange with the backend. */
export class SyncServerFailure extends SyncFailure {
  override readonly name = 'SyncServerFailure';
  constructor(
    message: 'sync pull failed' | 'sync push failed' | 'sync snapshot did not terminate',
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

/** In the queue on this device. */
export class SyncLocalFailure extends SyncFailure {
  override readonly name = 'SyncLocalFailure';
  constructor(message: 'could not queue sync op', options?: ErrorOptions) {
    super(message, options);
  }
}
