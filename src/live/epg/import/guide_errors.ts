import { registerErrorClass } from '../../../platform/host/wire/wire_errors.ts';

/** The guide's server refused. */
export class GuideHttpError extends Error {
  override readonly name = 'GuideHttpError';
  readonly code: string;

  constructor(readonly status: number) {
    super(`EPG_HTTP_${status}`);
    this.code = this.message;
  }
}

/** The guide has no channel, or no programme of these days where some are stored: those are worth more. */
export class EpgEmptySnapshotException extends Error {
  override readonly name = 'EpgEmptySnapshotException';
  readonly code = 'EPG_EMPTY';

  constructor() {
    super('EPG_EMPTY');
  }
}

registerErrorClass('GuideHttpError', GuideHttpError);
registerErrorClass('EpgEmptySnapshotException', EpgEmptySnapshotException);
