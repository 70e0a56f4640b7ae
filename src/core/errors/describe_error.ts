/*
 * Turns whatever was thrown into a message in the reader's language and an optional detail in the
 * error's own words. describeError asks from the specific to the general, and the first match
 * wins: a full disk, the app's own error classes, then three functions that recognise an error by
 * class, name, code or text. Those return undefined for what they don't recognise, so they can be
 * chained or called alone. What none of them recognises becomes somethingWentWrong.
 */
import { OrvyApiException } from '../backend/orvy_api_exception.ts';
import { isConnectionError } from '../reporting/network_failure.ts';
import type { OrvyL10n } from '../texts/orvy_l10n.ts';
import { classifySourceError } from './classify_source_error.ts';
import { describeApiError } from './describe_api_error.ts';
import { describeSourceErrorCode } from './describe_source_error_code.ts';
import { describeValidationError } from './describe_validation_error.ts';
import type { ErrorDescription } from './error_description.ts';
import { errorDetailText, errorText } from './error_text.ts';
import { isDiskFull } from './is_disk_full.ts';
import { isTimeout } from './is_timeout.ts';
import { ServerUnreachableAtLaunch } from './server_unreachable_at_launch.ts';
import { SourceException } from './source_exception.ts';
import { SyncFailure, SyncServerFailure } from './sync_failure.ts';
import { ValueValidationError } from './value_validation_errors.ts';

/** What people read of any error, in the language of the texts. */
export function describeError(texts: OrvyL10n, error: unknown): ErrorDescription {
  const { errors } = texts;
  const detail = errorDetailText(error);
  // Comes before the class checks because isDiskFull also follows the cause: a SyncServerFailure
  // caused by a DISK_FULL host failure reads as a full disk, not as server trouble.
  if (isDiskFull(error)) return { message: errors.diskFull, detail };
  if (error instanceof ValueValidationError) return describeValidationError(texts, error);
  if (error instanceof SyncFailure) {
    const isServer = error instanceof SyncServerFailure;
    return { message: isServer ? errors.serverTrouble : errors.somethingWentWrong, detail };
  }
  if (error instanceof OrvyApiException) return describeApiError(texts, error);
  if (error instanceof SourceException) {
    const code = classifySourceError(error);
    // The detail is built from the whole error, so it keeps the code: before redaction, a
    // SourceHttpStatusError for 404 without an address gives "SourceException(HTTP_404): HTTP
    // 404".
    return { message: describeSourceErrorCode(texts, code, error.message).message, detail };
  }
  return (
    describeNetworkError(texts, error) ??
    describeSourceLookupError(texts, error) ??
    describeStremioError(texts, error) ?? { message: errors.somethingWentWrong, detail }
  );
}

export function describeErrorMessage(texts: OrvyL10n, error: unknown): string {
  return describeError(texts, error).message;
}

export function describeNetworkError(
  { errors }: OrvyL10n,
  error: unknown,
): ErrorDescription | undefined {
  const detail = errorDetailText(error);
  // Asked before the connection check, so an error that passes both reads as slow, not as
  // unreachable.
  if (isTimeout(error)) return { message: errors.serverSlow, detail };
  const isUnreachable =
    error instanceof ServerUnreachableAtLaunch || isConnectionError(error) || isBrokenAnswer(error);
  return isUnreachable ? { message: errors.serverUnreachable, detail } : undefined;
}

/** The server speaks no HTTP. */
function isBrokenAnswer(error: unknown): boolean {
  // HPE_ begins the codes of Node's HTTP parser. String() keeps a numeric code from throwing at
  // startsWith.
  return error instanceof Error && 'code' in error && String(error.code).startsWith('HPE_');
}

export function describeSourceLookupError(
  { errors }: OrvyL10n,
  error: unknown,
): ErrorDescription | undefined {
  // The whole remaining text must equal a code: "Exception: CATCHUP_NOT_FOUND" matches, a sentence
  // that merely contains it doesn't.
  const code = errorText(error).replace('Exception: ', '').trim();
  switch (code) {
    case 'SOURCE_TYPE_UNSUPPORTED':
      return { message: errors.playbackUnsupported, detail: code };
    case 'XTREAM_VOD_NOT_FOUND':
    case 'XTREAM_SERIES_NOT_FOUND':
    case 'M3U_MOVIE_NOT_FOUND':
    case 'CATCHUP_NOT_FOUND':
      return { message: errors.noContentStream, detail: code };
    case 'XTREAM_EPISODE_NOT_FOUND':
    case 'M3U_EPISODE_NOT_FOUND':
      return { message: errors.noEpisodeStream, detail: code };
    default:
      return undefined;
  }
}

/**
 * HTTP_4 covers the 4xx statuses: STREMIO_LOGIN_HTTP_401 is a refused login, while
 * STREMIO_LOGIN_HTTP_503 falls through to the server check.
 */
const STREMIO_LOGIN = /STREMIO_LOGIN_(?:HTTP_4|ERROR|NO_AUTH_KEY)/;

export function describeStremioError(
  { errors }: OrvyL10n,
  error: unknown,
): ErrorDescription | undefined {
  const text = errorText(error);
  if (!text.includes('STREMIO_')) return undefined;
  const detail = errorDetailText(error);
  if (STREMIO_LOGIN.test(text)) return { message: errors.stremioLoginRefused, detail };
  const isServer = text.includes('_HTTP_5');
  return { message: isServer ? errors.serverTrouble : errors.somethingWentWrong, detail };
}
