export class StremioAddonNotFoundError extends Error {
  override readonly name = 'StremioAddonNotFoundError';

  constructor() {
    super('Addon not found (404)');
  }

  override toString(): string {
    return this.message;
  }
}

/** An addon gave no answer that can be used. */
export class StremioRequestException extends Error {
  override readonly name = 'StremioRequestException';
}
