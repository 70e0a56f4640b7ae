import { registerErrorClass } from '../../platform/host/wire/wire_errors.ts';

/** An operation on a source failed. The code says why; the message is for developers. */
export class SourceException extends Error {
  override readonly name: string = 'SourceException';

  constructor(
    readonly code: string,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }

  override toString(): string {
    return `SourceException(${this.code}): ${this.message}`;
  }
}

export interface RefusedRequest {
  readonly address?: string;
  readonly retryAfterMs?: number;
}

export class SourceHttpStatusError extends SourceException {
  override readonly name = 'SourceHttpStatusError';
  readonly retryAfterMs?: number;

  constructor(
    readonly status: number,
    { address, retryAfterMs }: RefusedRequest = {},
  ) {
    super(`HTTP_${status}`, `HTTP ${status}${address === undefined ? '' : ` for ${address}`}`);
    this.retryAfterMs = retryAfterMs;
  }
}

/** A value without which the source can't be reached is missing or unusable. */
export class SourceConfigError extends SourceException {
  override readonly name = 'SourceConfigError';
  constructor() {
    super('INVALID_SOURCE', 'Invalid source configuration.');
  }
}

/** A panel answered something that can't be its answer. */
export class XtreamResponseError extends SourceException {
  override readonly name = 'XtreamResponseError';
  constructor(message: string) {
    super('INVALID_RESPONSE', message);
  }
}

export class SourceAuthRejectedError extends SourceException {
  override readonly name = 'SourceAuthRejectedError';
  constructor() {
    super('AUTH_FAILED', 'Source account rejected the credentials (auth=0).');
  }
}

export class SourceAccountExpiredError extends SourceException {
  override readonly name = 'SourceAccountExpiredError';
  constructor() {
    super('ACCOUNT_EXPIRED', 'Source account has expired.');
  }
}

export class SourceAccountBlockedError extends SourceException {
  override readonly name = 'SourceAccountBlockedError';
  constructor() {
    super('ACCOUNT_BLOCKED', 'Source account has been blocked.');
  }
}

const CLASSES = {
  SourceException,
  SourceHttpStatusError,
  SourceConfigError,
  XtreamResponseError,
  SourceAuthRejectedError,
  SourceAccountExpiredError,
  SourceAccountBlockedError,
};
// They come back from jobs as what they are.
for (const [name, errorClass] of Object.entries(CLASSES)) registerErrorClass(name, errorClass);
