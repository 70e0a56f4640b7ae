import { type Clock, isWithin } from '../../core/environment/clock.ts';
import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { type CandidateRanking, isHeardIn, isSure, wantedLanguage } from './compare_candidates.ts';
import { speaksAlike } from './distance_from_chosen.ts';
import { editionOf } from './edition_of.ts';

const HOUR_MS = 3_600_000;
export const EVENING_MS = 8 * HOUR_MS;
/** Whatever failed may have been mended since. */
export const REMEMBERED_MS = 21 * 24 * HOUR_MS;

/** When files and editions have failed, by their keys. */
export type FailureTimes = ReadonlyMap<string, number>;

/** What has failed on this device. */
export interface FailedStreams {
  /** The keys of what has failed before the present stream. */
  readonly justNow: readonly string[];
  readonly times: FailureTimes;
  readonly now: Clock;
}

type FailedWhen = 'this evening' | 'before';

/** What stands for a stream. Its address may hold a password, of which this keeps next to nothing. */
export function failureKeysOf({
  edition,
  ...stream
}: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>): string[] {
  const texts = [PlaybackRequest.sessionKey(stream), ...(edition === undefined ? [] : [edition])];
  return texts.map((text) => fnv1a31(text).toString(36));
}

/** Whether another stream may be worth a look, however suitable this one is. */
export function hasFailed(candidate: StreamCandidate, { failures }: CandidateRanking): boolean {
  return failedWhen(candidate, failures) !== undefined;
}

/**
 * What has failed this evening comes behind all else that is surely the title. On another day it's worth a new try
 * before another language plays, but not while something else speaks like it.
 */
export function putFailedLast(
  candidates: readonly StreamCandidate[],
  ranking: CandidateRanking,
): readonly StreamCandidate[] {
  const failed = new Map(
    candidates.filter(isSure).map((one) => [one, failedWhen(one, ranking.failures)]),
  );
  if ([...failed.values()].every((when) => when === undefined)) return candidates;
  const wanted = wantedLanguage(ranking);
  const speaksLike = (one: StreamCandidate, other: StreamCandidate): boolean =>
    speaksAlike(StreamCandidate.version(one), StreamCandidate.version(other)) ||
    (isHeardIn(one, wanted) && isHeardIn(other, wanted));
  const isBetter = (one: StreamCandidate, other: StreamCandidate): boolean => {
    if (!failed.has(other)) return false;
    const isOfEvening = failed.get(one) === 'this evening';
    if (isOfEvening) return failed.get(other) !== 'this evening';
    return failed.get(other) === undefined && speaksLike(one, other);
  };
  const places = candidates.map((one, place) => {
    const when = failed.get(one);
    if (!when) return place;
    const last = candidates.findLastIndex((other) => isBetter(one, other));
    return Math.max(place, last) + (when === 'this evening' ? 0.6 : 0.3);
  });
  const placeOf = new Map(candidates.map((one, index) => [one, places[index]!]));
  return candidates.toSorted((a, b) => placeOf.get(a)! - placeOf.get(b)!);
}

function failedWhen(
  candidate: StreamCandidate,
  failures: FailedStreams | undefined,
): FailedWhen | undefined {
  if (!failures) return undefined;
  const { justNow, times, now } = failures;
  if (justNow.length + times.size === 0) return undefined;
  const { sourceId, url } = candidate;
  const keys = failureKeysOf({ sourceId, url, edition: editionOf(candidate) });
  if (keys.some((key) => justNow.includes(key))) return 'this evening';
  const last = Math.max(...keys.map((key) => times.get(key) ?? -Infinity));
  if (isWithin(EVENING_MS, last, now())) return 'this evening';
  return isWithin(REMEMBERED_MS, last, now()) ? 'before' : undefined;
}
