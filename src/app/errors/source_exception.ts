/*
 * Defines the errors of source operations and registers both classes by name as soon as the module
 * is loaded.
 */
import { registerErrorClass } from '../../platform/host/wire_errors.ts';

/** An operation on a source failed. The code says why; the message is for developers. */
export class SourceException extends Error {
  /**
   * Typed as `string` so that a subclass may set another name.
   */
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
    // Status 503 gives the code `HTTP_503` and the message `HTTP 503`, followed by the address if
    // there is one.
    super(`HTTP_${status}`, `HTTP ${status}${address === undefined ? '' : ` for ${address}`}`);
    this.retryAfterMs = retryAfterMs;
  }
}

registerErrorClass('SourceException', SourceException);
registerErrorClass('SourceHttpStatusError', SourceHttpStatusError);
