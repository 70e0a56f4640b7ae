import { registerErrorClass } from '../../platform/host/wire/wire_errors.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';

/** What the client itself refuses with; every other code is the backend's, or "HTTP_" and a status. */
export type ApiClientErrorCode =
  | 'UNAUTHENTICATED'
  | 'REFRESH_BACKOFF'
  | 'INVALID_RESPONSE'
  /** Somebody signed in anew while this session was being refreshed. */
  | 'SESSION_REPLACED';

export interface ApiExceptionDetails {
  /** Absent when the client itself refused. */
  readonly status?: number;
  readonly details?: JsonObject;
  /** Said by a server in front of the backend, which itself has no pages. */
  readonly isForeign?: boolean;
}

/** A call of the backend that failed although the network worked. */
export class OrvyApiException extends Error {
  override readonly name = 'OrvyApiException';
  readonly status?: number;
  readonly details?: JsonObject;
  readonly isForeign: boolean;

  constructor(
    readonly code: string,
    message: string,
    { status, details, isForeign = false }: ApiExceptionDetails = {},
  ) {
    super(message);
    this.status = status;
    this.details = details;
    this.isForeign = isForeign;
  }

  /** The backend itself turns away whoever asks. */
  get isRefusal(): boolean {
    return !this.isForeign && (this.status === 401 || this.status === 403);
  }

  override toString(): string {
    return `OrvyApiException(${this.code}, ${this.message})`;
  }
}

registerErrorClass('OrvyApiException', OrvyApiException);

export function clientError(code: ApiClientErrorCode, message: string): OrvyApiException {
  return new OrvyApiException(code, message);
}
