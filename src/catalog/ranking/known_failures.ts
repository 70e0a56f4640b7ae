import { type Clock, isWithin } from '../../core/environment/clock.ts';
import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import { serverOf } from '../../platform/address/server_of.ts';
import { storageKey } from '../../watch_state/content_identity.ts';
import { editionOf } from '../candidates/edition_of.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import { FAILURE_MEANINGS, type StreamFailure } from '../playback/stream_failure.ts';
import type { ReadSource } from './read_sources.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/** Most outages are over by then. */
const OUTAGE_MS = 15 * MINUTE_MS;
const EVENING_MS = 8 * HOUR_MS;
/** Whatever failed may have been mended since. */
const REMEMBERED_MS = 21 * 24 * HOUR_MS;

/** What has failed on this device. Addresses may hold a password, of which this keeps next to nothing. */
export interface KnownFailure {
  readonly stream?: string;
  /** What else may fail like the stream, until some of that plays: the same version of a series. */
  readonly edition?: string;
  /** All that lies there may fail, until some of that plays. */
  readonly server?: string;
  /** Which film or episode failed: a source may have one twice. */
  readonly episode?: string;
  /** In milliseconds. */
  readonly at: number;
  /** Another day makes it no better. */
  readonly isLasting?: boolean;
  /** An outage that may be over in minutes: it wasn't met before. */
  readonly isShort?: boolean;
  /** People have waited for the server, and won't do so again. */
  readonly isSilent?: boolean;
}

export interface KnownFailures {
  readonly known: readonly KnownFailure[];
  /** By their ids; none where nothing else could play. */
  readonly sources?: ReadonlyMap<string, ReadSource>;
  readonly now: Clock;
}

/** The latest come last. */
export function withFailures(
  failures: readonly StreamFailure[],
  known: readonly KnownFailure[],
  now: number,
): readonly KnownFailure[] {
  const before = known.filter((one) => stillCounts(one, now));
  const failed = failures.flatMap((failure) => judge(failure, before, now));
  const failedNow = new Set(failed.map(nameOf));
  return [...before.filter((one) => !failedNow.has(nameOf(one))), ...failed];
}

/** A stream that plays is well, and so are its edition and its server. */
export function withoutFailuresOf(
  playing: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>,
  known: readonly KnownFailure[],
): readonly KnownFailure[] {
  const own = keysOf(playing);
  return known
    .filter(({ stream, server }) => stream !== own.stream && server !== own.server)
    .map((one) => (one.edition === own.edition ? { ...one, edition: undefined } : one));
}

/** A player that doesn't tell the kind may have met an outage. */
function judge(
  { kind = 'unreachable', identity, ...failed }: StreamFailure,
  known: readonly KnownFailure[],
  at: number,
): readonly KnownFailure[] {
  const { blames, isOutage = false } = FAILURE_MEANINGS[kind];
  const { stream, edition, server } = keysOf(failed);
  const episode = identity ? keyOf(storageKey(identity)) : stream;
  // Who watches as a guest has no titles: only films of lists have no edition.
  const isFilm = identity ? identity.mediaType === 'movie' : edition === undefined;
  const wasOutBefore = known.some(
    (one) =>
      (one.stream === stream || (edition !== undefined && one.edition === edition)) &&
      !isWithin(OUTAGE_MS, one.at, at),
  );
  const ofStream = {
    stream,
    // A film is a single file, wherever an addon finds it the next time.
    edition: isFilm || blames !== 'file' ? edition : undefined,
    episode,
    at,
    // Nobody wants to wait for the same film each evening.
    isLasting: isFilm || !isOutage,
    isShort: isOutage && !wasOutBefore,
  };
  const ofServer = { server, episode, at, isSilent: kind === 'silent' };
  switch (blames) {
    case 'file':
    case 'version':
      return [ofStream];
    case 'server':
      return [ofStream, ofServer];
    case 'account':
      return [ofServer];
    case undefined:
      return [];
  }
}

/**
 * Whether a stream will fail, too. What has failed itself surely does so for this evening, after an outage for some
 * minutes. Later on it's only likely, and so it is for what shares its edition or server. An edition of which two
 * episodes have failed is as bad as these.
 */
export function failsAgain(
  candidate: StreamCandidate,
  failures: KnownFailures | undefined,
): 'surely' | 'likely' | undefined {
  if (!failures) return undefined;
  const now = failures.now().getTime();
  const known = failures.known.filter((one) => stillCounts(one, now));
  const own = keysOf({ ...candidate, edition: editionOf(candidate) });
  const ofStream = known.filter(({ stream }) => stream === own.stream);
  const ofEdition = known.filter(({ edition }) => edition !== undefined && edition === own.edition);
  const isOneFile = candidate.mediaKind === 'movie';
  const failed = isOneFile || countTitles(ofEdition) > 1 ? [...ofStream, ...ofEdition] : ofStream;
  if (failed.some((one) => isFresh(one, now))) return 'surely';
  // A single outage of a panel tells nothing of a version.
  const isOfAddon = candidate.seriesId === undefined;
  const isBadEdition = ofEdition.some(({ isLasting }) => isLasting || isOfAddon);
  const source = failures.sources?.get(candidate.sourceId);
  const ofServer = known.filter(({ server }) => server === own.server);
  const isLikely = failed.length > 0 || isBadEdition || (source && isDown(source, ofServer, now));
  return isLikely ? 'likely' : undefined;
}

/** Until the source is read again. */
function isDown(
  { hasExpired, readAt = 0 }: ReadSource,
  ofServer: readonly KnownFailure[],
  now: number,
): boolean {
  // After the clock was set back the last reading is still to come.
  const lately = ofServer.filter(({ at }) => at >= readAt || readAt > now);
  return hasExpired || lately.some(({ isSilent }) => isSilent) || countTitles(lately) > 1;
}

function countTitles(failures: readonly KnownFailure[]): number {
  return new Set(failures.map(({ episode }) => episode)).size;
}

function isFresh({ at, isShort }: KnownFailure, now: number): boolean {
  return isWithin(isShort ? OUTAGE_MS : EVENING_MS, at, now);
}

function stillCounts({ at, isLasting }: KnownFailure, now: number): boolean {
  return isWithin(isLasting ? REMEMBERED_MS : EVENING_MS, at, now);
}

/** Tells failures apart: a newer one of the same takes its place. */
function nameOf({ stream, server, episode }: KnownFailure): string {
  return stream ?? `${server} ${episode}`;
}

function keysOf({ sourceId, url, edition }: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>) {
  return {
    stream: keyOf(`${sourceId}|${url.toString()}`),
    edition: edition === undefined ? undefined : keyOf(edition),
    server: keyOf(`${sourceId}|${serverOf(url)}`),
  };
}

function keyOf(text: string): string {
  return fnv1a31(text).toString(36);
}
