import type { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';

const FAILED_TO_OPEN = 'failed to open';

/** The first phrase found decides, so the order counts: "http error 404" is also an "http error 4". */
const PHRASES: readonly (readonly [PlaybackFailureKind, readonly string[]])[] = [
  [
    'unsupportedFormat',
    [
      'could not open codec',
      'unrecognized file format',
      'failed to recognize file format',
      'no video or audio streams',
      'unsupported',
      'unknown format',
      'invalid data found',
      'decoder init failed',
    ],
  ],
  ['interrupted', ['end of file', 'unexpected end', 'stream ended', 'read error', 'partial file']],
  [
    'refused',
    [
      'http error 401',
      'http error 403',
      'http error 429',
      'http error 456',
      'http error 458',
      'http error 509',
    ],
  ],
  ['gone', ['http error 404', 'http error 410', 'server returned 404', 'server returned 410']],
  [
    'unreachable',
    [
      FAILED_TO_OPEN,
      'connection refused',
      'connection reset',
      'connection to tcp',
      'operation timed out',
      'timed out',
      'no route to host',
      'name or service not known',
      'could not resolve',
      'network is unreachable',
      'http error 4',
      'http error 5',
      'server returned 4',
      'server returned 5',
    ],
  ],
];

const ANSWERS = ['http error', 'server returned'];
const NO_NAME = ['failed to resolve hostname'];
const NO_FILM = ['recognize file format', 'unrecognized file format'];
const NO_ROUTE = ['network is unreachable', 'no route to host'];

export function classifyPlaybackError(error: string): PlaybackFailureKind {
  const text = error.toLowerCase();
  const found = PHRASES.find(([, phrases]) => phrases.some((phrase) => text.includes(phrase)));
  return found?.[0] ?? 'unknown';
}

/** Whether the text says that an address could not be opened, and nothing of why. */
export function isFailedToOpen(error: string): boolean {
  const text = error.toLowerCase();
  return (
    text.includes(FAILED_TO_OPEN) &&
    classifyPlaybackError(text.replaceAll(FAILED_TO_OPEN, '')) === 'unknown'
  );
}

/** Whether the text says that a server has answered, be it with a refusal. */
export function saysAnswer(error: string): boolean {
  return holdsAny(error, ANSWERS);
}

/** Whether the text tells of no answer at all, be it a refusal. */
export function saysSilence(error: string): boolean {
  return isFailedToOpen(error) || (holdsAny(error, ['timed out']) && !saysAnswer(error));
}

/** Whether the text says that nobody could tell where the server is. */
export function saysNoName(error: string): boolean {
  return holdsAny(error, NO_NAME);
}

/** Whether the text says that no way leads to the server. */
export function saysNoRoute(error: string): boolean {
  return holdsAny(error, NO_ROUTE);
}

/** Whether the text says that a server sent something that is no film, and not one that can't be decoded. */
export function saysNoFilm(error: string): boolean {
  return holdsAny(error, NO_FILM);
}

function holdsAny(error: string, phrases: readonly string[]): boolean {
  const text = error.toLowerCase();
  return phrases.some((phrase) => text.includes(phrase));
}
