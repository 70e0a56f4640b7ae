import { registerErrorClass } from '../../platform/host/wire/wire_errors.ts';
import { errorText } from '../errors/error_text.ts';
import { SourceException } from '../errors/source_exception.ts';

/** Work on a local database failed. Text and code are those of what went wrong there. */
export class StorageError extends Error {
  override readonly name = 'StorageError';
  readonly code?: string;

  constructor(cause: unknown) {
    super(errorText(cause), { cause });
    if (cause instanceof Error && 'code' in cause) this.code = String(cause.code);
  }
}

// It comes back from jobs as what it is.
registerErrorClass('StorageError', StorageError);

/** Runs a job's work, which fails with what a source did wrong or with a storage error. */
export async function guardStorageCall<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    throw error instanceof SourceException ? error : new StorageError(error);
  }
}
