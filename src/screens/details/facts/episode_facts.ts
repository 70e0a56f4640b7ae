/*
 * Joins the watched records of a series to its episodes and derives the marks and the short line
 * that lists show. `progressByEpisode` builds the map once, and `episodeWatchState` looks episodes
 * up in it; both go through `episodeKey`, so the keys agree.
 */
import type { WatchedEpisode } from '../../../catalog/own_titles/watched_episodes.ts';
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';

type Numbered = Pick<TmdbEpisode, 'seasonNumber' | 'episodeNumber'>;

/** What was watched of a series, by `episodeKey`. */
export type EpisodeProgress = ReadonlyMap<string, WatchedEpisode>;

export function episodeKey({ seasonNumber, episodeNumber }: Numbered): string {
  return `${seasonNumber}:${episodeNumber}`;
}

export function progressByEpisode(records: readonly WatchedEpisode[]): EpisodeProgress {
  // Of two records for the same episode the later one in the list wins.
  return new Map(
    records.flatMap((record) => {
      const { seasonNumber, episodeNumber } = record.identity;
      // Compares with `undefined` so that a season or episode numbered 0 is kept.
      if (seasonNumber === undefined || episodeNumber === undefined) return [];
      return [[episodeKey({ seasonNumber, episodeNumber }), record] as const];
    }),
  );
}

/** How much was seen, from 0 to 1; none of what has not begun. */
export function episodeProgressFraction(
  record: Pick<PlaybackProgressRecord, 'positionMs' | 'durationMs'> | undefined,
): number | undefined {
  const { positionMs = 0, durationMs = 0 } = record ?? {};
  // Also keeps a missing or zero duration out of the division below.
  if (durationMs < 1 || positionMs <= 0) return undefined;
  // 30 of 40 minutes give 0.75; a position past the end gives 1.
  return Math.min(positionMs / durationMs, 1);
}

/** How an episode is marked in a list. */
export function episodeWatchState(episode: Numbered, progress: EpisodeProgress) {
  const record = progress.get(episodeKey(episode));
  // Completed outranks the position: a record that still holds one shows neither a bar nor a
  // restart. One that is not completed and has a position but no duration can restart, yet shows
  // no bar.
  const isWatched = record?.completed ?? false;
  return {
    isWatched,
    progress: isWatched ? undefined : episodeProgressFraction(record),
    canRestart: !isWatched && (record?.positionMs ?? 0) > 0,
  };
}

/** "E3 · 42 min". */
export function episodeLine({ episodeNumber, runtimeMinutes = 0 }: TmdbEpisode): string {
  // A runtime of 42.5 or 0 is left out, which leaves "E3".
  const runtime = Number.isInteger(runtimeMinutes) && runtimeMinutes > 0;
  return `E${episodeNumber}${runtime ? ` · ${runtimeMinutes} min` : ''}`;
}
