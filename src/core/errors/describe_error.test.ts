/*
 * Pins down what people read when something fails, and which code a failed source gets. One table
 * sends errors of many kinds through `describeError` and compares both the sentence and the
 * detail; another sends them through `classifySourceError`. The expected sentences are taken from
 * the texts themselves, so rewording one doesn't break the table, while choosing another one does.
 */
import { expect, test } from 'vitest';
import { OrvyApiException } from '../backend/orvy_api_exception.ts';
import { lookupOrvyL10n } from '../texts/orvy_l10n.ts';
import { classifySourceError } from './classify_source_error.ts';
import { describeError } from './describe_error.ts';
import { ServerUnreachableAtLaunch } from './server_unreachable_at_launch.ts';
import { SourceException, SourceHttpStatusError } from './source_exception.ts';
import { SyncLocalFailure, SyncServerFailure } from './sync_failure.ts';
import { EmptyIdentifierError, PlaybackConflictException } from './value_validation_errors.ts';

const texts = lookupOrvyL10n('en');
const { errors, sourceErrors, otherSourceErrors } = texts;

/**
 * Imitates errors of the runtime, which carry their `code` as a property beside the message.
 */
function failure(message: string, code: string): Error {
  return Object.assign(new Error(message), { code });
}

// Each row holds the error, the sentence and the detail. The details must not give away secrets:
// `password=x` is masked, and an address loses its login and its query. A full disk is also found
// in the `cause`, though the detail stays that of the outer error. `XTREAM_VOD_NOT_FOUND` counts
// only as the whole text, not within a sentence, and a blank message leaves no detail.
test.each<[unknown, string, string | undefined]>([
  [new EmptyIdentifierError('source id'), errors.invalidIdentifier, 'source id is empty'],
  [new PlaybackConflictException('Busy'), errors.playbackConflict, 'Busy'],
  [
    new SyncServerFailure('sync pull failed'),
    errors.serverTrouble,
    'SyncServerFailure: sync pull failed',
  ],
  [
    new SyncLocalFailure('could not queue sync op'),
    errors.somethingWentWrong,
    'SyncLocalFailure: could not queue sync op',
  ],
  [
    new OrvyApiException('HTTP_418', 'password=x'),
    otherSourceErrors.requestRefused,
    'OrvyApiException(HTTP_418, password=***',
  ],
  [
    new OrvyApiException('CONNECTION_LIMIT', 'Two already'),
    sourceErrors.CONNECTION_LIMIT,
    'OrvyApiException(CONNECTION_LIMIT, Two already)',
  ],
  [new OrvyApiException('NOT_FOUND', 'Gone'), errors.notFound, 'OrvyApiException(NOT_FOUND, Gone)'],
  [
    new OrvyApiException('REFRESH_BACKOFF', 'Later'),
    errors.serverUnreachable,
    'OrvyApiException(REFRESH_BACKOFF, Later)',
  ],
  [new OrvyApiException('NEW', 'x'), errors.somethingWentWrong, 'OrvyApiException(NEW, x)'],
  [
    new SourceHttpStatusError(503, { address: 'http://u:p@h.test/get.php?username=u' }),
    sourceErrors.SERVER_ERROR,
    'SourceException(HTTP_503): HTTP 503 for http://h.test/get.php',
  ],
  [
    new SourceException('ODD', 'An Empty Playlist came'),
    sourceErrors.EMPTY_PLAYLIST,
    'SourceException(ODD): An Empty Playlist came',
  ],
  [new DOMException('Late', 'TimeoutError'), errors.serverSlow, 'TimeoutError: Late'],
  [failure('socket hang up', 'ECONNRESET'), errors.serverUnreachable, 'socket hang up'],
  [
    new ServerUnreachableAtLaunch(),
    errors.serverUnreachable,
    'ServerUnreachableAtLaunch: The server could not be reached at launch',
  ],
  [failure('expired', 'CERT_HAS_EXPIRED'), errors.somethingWentWrong, 'expired'],
  [failure('No room', 'DISK_FULL'), errors.diskFull, 'No room'],
  [new Error('odd', { cause: failure('No room', 'DISK_FULL') }), errors.diskFull, 'odd'],
  [failure('lost', 'HOST_LOST'), errors.somethingWentWrong, 'lost'],
  [new Error('XTREAM_VOD_NOT_FOUND'), errors.noContentStream, 'XTREAM_VOD_NOT_FOUND'],
  ['Exception: M3U_EPISODE_NOT_FOUND', errors.noEpisodeStream, 'M3U_EPISODE_NOT_FOUND'],
  [
    new Error('It said XTREAM_VOD_NOT_FOUND'),
    errors.somethingWentWrong,
    'It said XTREAM_VOD_NOT_FOUND',
  ],
  [new Error('STREMIO_LOGIN_HTTP_401'), errors.stremioLoginRefused, 'STREMIO_LOGIN_HTTP_401'],
  [new Error('STREMIO_ADDON_HTTP_502'), errors.serverTrouble, 'STREMIO_ADDON_HTTP_502'],
  [new Error(' '), errors.somethingWentWrong, undefined],
])('people read of %s: %s', (error, message, detail) => {
  // `toEqual` treats a missing `detail` like an undefined one, so the last row accepts both.
  expect(describeError(texts, error)).toEqual({ message, detail });
});

test('people who use French read French', () => {
  const error = new Error('odd');
  // The one sentence written out here, as it has to prove the language and not just the choice of
  // text.
  expect(describeError(lookupOrvyL10n('fr'), error).message).toBe('Une erreur est survenue.');
});

// The rows take the different ways through the classifier: by status, by a code inside the text,
// by the `code` property and by the kind of error. "self-signed certificate" fits no pattern
// itself; its code does, by ending in `_CERT`. `ECONNREFUSED` fits none at all and falls through
// to `NETWORK_ERROR`.
test.each<[unknown, string]>([
  [new SourceHttpStatusError(884), 'CONNECTION_LIMIT'],
  [new SourceHttpStatusError(418), 'HTTP_418'],
  [new Error('Job: SourceException(HTTP_429): HTTP 429'), 'CONNECTION_LIMIT'],
  [new Error('Job: SourceException(HTTP_12345): odd'), 'HTTP_12345'],
  [failure('getaddrinfo ENOTFOUND h.test', 'ENOTFOUND'), 'HOST_NOT_FOUND'],
  [failure('self-signed certificate', 'DEPTH_ZERO_SELF_SIGNED_CERT'), 'CERTIFICATE_ERROR'],
  [failure('incorrect header check', 'Z_DATA_ERROR'), 'INVALID_RESPONSE'],
  [failure('No room', 'DISK_FULL'), 'DISK_FULL'],
  [new SyntaxError('Unexpected end of JSON input'), 'INVALID_RESPONSE'],
  [failure('connect ECONNREFUSED 10.0.0.1:80', 'ECONNREFUSED'), 'NETWORK_ERROR'],
])('the code of a source that failed with %s: %s', (error, code) => {
  expect(classifySourceError(error)).toBe(code);
});
