import { SourceException } from '../../../core/errors/source_exception.ts';

export class StremioAddonNotFoundError extends SourceException {
  override readonly name = 'StremioAddonNotFoundError';

  constructor() {
    super('NOT_FOUND', 'Addon not found (404)');
  }

  override toString(): string {
    return this.message;
  }
}

/** An addon gave no answer that can be used. */
export class StremioRequestException extends Error {
  override readonly name = 'StremioRequestException';
}
