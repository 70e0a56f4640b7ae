import { type Clock, isWithin } from '../../core/environment/clock.ts';
import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import { editionOf } from '../candidates/edition_of.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';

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
  sourceId,
  url,
  edition,
}: Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'>): string[] {
  const texts = [`${sourceId}|${url.toString()}`, ...(edition === undefined ? [] : [edition])];
  return texts.map((text) => fnv1a31(text).toString(36));
}

/** As if a stream had never failed: it may be playing again, and have yet to show it. */
export function withoutFailuresOf(
  stream: Parameters<typeof failureKeysOf>[0],
  { times, ...failures }: FailedStreams,
): FailedStreams {
  const own = failureKeysOf(stream);
  return { ...failures, times: new Map([...times].filter(([key]) => !own.includes(key))) };
}

export function failedWhen(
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
