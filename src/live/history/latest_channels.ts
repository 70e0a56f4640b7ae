/*
 * Finds the channel that was watched last among the records of all sources, and sorts history
 * entries by time. `lastChannelOf` walks the map once with `isLater`, and then prefers the fuller
 * record of this device if both mean the same channel.
 */
import type { JsonObject } from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { LastChannelRecord, ZapHistoryEntry } from './watched_channel.ts';

/** For each source, its last channel: `channelId`, `channelName` and `watchedAt`. */
export type LastChannelMap = ReadonlyMap<string, JsonObject>;

/** The last channel of all sources. What this device knows of it is more than the map tells. */
export function lastChannelOf(
  channels: LastChannelMap,
  known: LastChannelRecord | undefined,
): LastChannelRecord | undefined {
  // An empty map gives undefined, even when `known` is set.
  const [first, ...others] = channels;
  if (!first) return undefined;
  const [sourceId, { channelId, channelName }] = others.reduce(
    (last, next) => (isLater(next, last) ? next : last),
    first,
  );
  // An id that can not be used also leaves `known` in place.
  if (typeof channelId !== 'string' || channelId === '' || channelId === known?.channelId) {
    return known;
  }
  return { channelId, channelName: typeof channelName === 'string' ? channelName : '', sourceId };
}

/** Entries without a time come last. */
export function newestFirst(entries: readonly ZapHistoryEntry[]): readonly ZapHistoryEntry[] {
  const timed = entries.filter(({ watchedAt }) => watchedAt);
  const untimed = entries.filter(({ watchedAt }) => !watchedAt);
  return [...timed.toSorted((a, b) => Number(b.watchedAt) - Number(a.watchedAt)), ...untimed];
}

type SourceChannel = readonly [string, JsonObject];

function isLater(next: SourceChannel, last: SourceChannel): boolean {
  const [nextTime, lastTime] = [timeOf(next), timeOf(last)];
  // A record without a readable time never replaces another; if none has one, the first of the map
  // stays.
  if (nextTime === undefined) return false;
  if (lastTime === undefined) return true;
  // With equal times the smaller source id wins, so 's1' beats 's2' in whatever order the map has
  // them.
  return nextTime === lastTime ? next[0] < last[0] : nextTime > lastTime;
}

function timeOf([, { watchedAt }]: SourceChannel): number | undefined {
  return typeof watchedAt === 'string' ? parseIsoTime(watchedAt)?.getTime() : undefined;
}
