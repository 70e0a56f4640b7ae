/*
 * Makes of a backend error a sentence for people and a detail. The code alone chooses between two
 * vocabularies: codes about sources are worded as for any source, the rest by the backend's own
 * table. The detail comes from the whole error either way.
 */
import type { OrvyApiException } from '../backend/orvy_api_exception.ts';
import type { OrvyL10n } from '../texts/orvy_l10n.ts';
import { describeSourceErrorCode } from './describe_source_error_code.ts';
import type { ErrorDescription } from './error_description.ts';
import { errorDetailText } from './error_text.ts';

/** The backend checks sources too, and answers with their codes. */
const SOURCE_CODE =
  /^(?:AUTH_FAILED|ACCOUNT_EXPIRED|CONNECTION_LIMIT|LINK_REJECTED|HOST_NOT_FOUND|CERTIFICATE_ERROR|INVALID_SOURCE|EMPTY_PLAYLIST|TIMEOUT|NETWORK_ERROR|INVALID_RESPONSE|PAYLOAD_TOO_LARGE|HTTP_.*)$/s;

export function describeApiError(texts: OrvyL10n, error: OrvyApiException): ErrorDescription {
  // Only the sentence is taken from the source's description. `HTTP_418` goes this way by its
  // prefix; `NOT_FOUND` isn't among the source codes and goes to `messageForCode`.
  const message = SOURCE_CODE.test(error.code)
    ? describeSourceErrorCode(texts, error.code, error.message).message
    : messageForCode(texts, error.code);
  return { message, detail: errorDetailText(error) };
}

function messageForCode({ errors }: OrvyL10n, code: string): string {
  switch (code) {
    case 'UNAUTHENTICATED':
      return errors.invalidCredentials;
    case 'FORBIDDEN':
      return errors.forbidden;
    case 'NOT_FOUND':
      return errors.notFound;
    case 'CONFLICT':
      return errors.conflict;
    case 'VALIDATION_ERROR':
      return errors.invalidInformation;
    case 'RATE_LIMITED':
      return errors.rateLimited;
    // It was away a moment ago.
    case 'REFRESH_BACKOFF':
      return errors.serverUnreachable;
    case 'INTERNAL_ERROR':
      return errors.serverTrouble;
    case 'PLAYBACK_CONFLICT':
      return errors.playbackConflict;
    default:
      // A code that this app doesn't know yet, such as `NEW`, still gets a sentence.
      return errors.somethingWentWrong;
  }
}
