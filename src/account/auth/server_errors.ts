import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { isSuccess } from '../../core/backend/read_answer.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { HostError } from '../../platform/host/errors.ts';
import { BodyError } from '../../platform/http/read_body.ts';

/** The backend wants this device to sign in, or there is nothing to sign in with. */
export function isSessionRefusedError(error: unknown): boolean {
  if (!(error instanceof OrvyApiException)) return false;
  const { status, code, isRefusal } = error;
  return isRefusal || (status === undefined && code === 'UNAUTHENTICATED');
}

/** Nobody answered, or only what stands in front of the backend did. */
export function isServerAwayError(error: unknown): boolean {
  if (!(error instanceof OrvyApiException)) return isTimeout(error) || isIncomplete(error);
  const { status = 0, code, isForeign } = error;
  // Firewalls refuse, and the portals of hotels seem to accept, without asking the backend.
  if (isForeign && (isSuccess(status) || status === 401 || status === 403)) return true;
  return code === 'REFRESH_BACKOFF' || (status >= 500 && code === `HTTP_${status}`);
}

/** Whatever went wrong on the way, failed handshakes included: all of it has a code. So have some of ours. */
function isIncomplete(error: unknown): boolean {
  const ours = [BodyError, HostError, PlaybackConflictException];
  if (ours.some((kind) => error instanceof kind)) return false;
  return error instanceof Error && 'code' in error && typeof error.code === 'string';
}
