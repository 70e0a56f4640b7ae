import { type Clock, isWithin } from '../../core/environment/clock.ts';
import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import { storageKey } from '../../watch_state/content_identity.ts';
import { editionOf } from '../candidates/edition_of.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import type { StreamFailure } from '../playback/stream_failure.ts';

const HOUR_MS = 3_600_000;
const EVENING_MS = 8 * HOUR_MS;
/** Whatever failed may have been mended since. */
const REMEMBERED_MS = 21 * 24 * HOUR_MS;

/** A stream that has failed on this device. Its address may hold a password, of which this keeps next to nothing. */
export interface KnownFailure {
  readonly stream: string;
  /** In milliseconds. */
  readonly at: number;
  /** What else may fail like it, until some of that plays. */
  readonly edition?: string;
  /** Which episode of it failed: a source may have one twice. */
  readonly episode?: string;
  /** Another day makes it no better. */
  readonly isLasting?: boolean;
}

export interface KnownFailures {
  readonly known: readonly KnownFailure[];
  readonly now: Clock;
}

type FailedWhen = 'this evening' | 'before';

/** The latest come last. */
export function withFailures(
  failures: readonly StreamFailure[],
  known: readonly KnownFailure[],
  now: number,
): readonly KnownFailure[] {
  const failed = failures.flatMap((failure) => judge(failure, now));
  const failedNow = new Set(failed.map(({ stream }) => stream));
  return [...known.filter(({ stream }) => !failedNow.has(stream)), ...failed].filter((one) =>
    stillCounts(one, now),
  );
}

/** A stream that plays is well, and so is its edition. */
export function withoutFailuresOf(
  playing: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>,
  known: readonly KnownFailure[],
): readonly KnownFailure[] {
  const own = keysOf(playing);
  return known
    .filter(({ stream }) => stream !== own.stream)
    .map((one) =>
      one.edition === own.edition ? { ...one, edition: undefined, episode: undefined } : one,
    );
}

/** Neither a missing network nor an account that is in use elsewhere is a fault of the stream. */
function judge(failure: StreamFailure, at: number): readonly KnownFailure[] {
  const { kind, identity, version } = failure;
  if (kind === 'noNetwork' || kind === 'refused') return [];
  const { stream, edition } = keysOf(failure);
  // A film is a single file, wherever an addon finds it the next time.
  const isFilm = identity?.mediaType === 'movie';
  const isOfFile = kind === 'gone' || kind === 'interrupted';
  // A server may be well tomorrow. What is gone or shows no picture won't be, whatever the reason.
  const mayPass = kind === 'unreachable' || kind === 'noFilm' || kind === 'interrupted';
  const isLasting = !mayPass || version?.seriesId === undefined;
  if (edition === undefined || (isOfFile && !isFilm)) return [{ stream, at, isLasting }];
  const episode = identity ? keyOf(storageKey(identity)) : stream;
  return [{ stream, at, edition, episode, isLasting }];
}

export function failedWhen(
  candidate: StreamCandidate,
  failures: KnownFailures | undefined,
): FailedWhen | undefined {
  if (!failures || failures.known.length === 0) return undefined;
  const now = failures.now().getTime();
  const known = failures.known.filter((one) => stillCounts(one, now));
  const own = keysOf({ ...candidate, edition: editionOf(candidate) });
  const ofStream = known.filter(({ stream }) => stream === own.stream);
  const ofEdition = known.filter(({ edition }) => edition !== undefined && edition === own.edition);
  const episodes = new Set(ofEdition.map(({ episode }) => episode));
  // A single one may have been chance.
  const isChance = candidate.seriesId !== undefined && episodes.size < 2;
  const counted = isChance ? ofStream : [...ofStream, ...ofEdition];
  if (counted.length === 0) return undefined;
  return counted.some(({ at }) => isWithin(EVENING_MS, at, now)) ? 'this evening' : 'before';
}

function stillCounts({ at, isLasting }: KnownFailure, now: number): boolean {
  return isWithin(isLasting ? REMEMBERED_MS : EVENING_MS, at, now);
}

function keysOf({ sourceId, url, edition }: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>) {
  return {
    stream: keyOf(`${sourceId}|${url.toString()}`),
    edition: edition === undefined ? undefined : keyOf(edition),
  };
}

function keyOf(text: string): string {
  return fnv1a31(text).toString(36);
}
