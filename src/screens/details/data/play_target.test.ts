/*
 * Checks which episode a series' Play button picks, and under which kind, from made-up seasons and
 * progress records. The records differ in their place, how far they were watched and when.
 */
import { expect, test } from 'vitest';
import type { TmdbSeriesDetails } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';
import { progressOf } from '../../../watch_state/testing/records.ts';
import { pickSeriesPlayTarget } from './play_target.ts';

/**
 * Fills in only the season numbers and episode counts; the cast hides that all else is absent.
 */
const seriesWith = (...episodeCounts: readonly (readonly [season: number, episodes: number])[]) =>
  ({
    seasons: episodeCounts.map(([seasonNumber, episodeCount]) => ({ seasonNumber, episodeCount })),
  }) as unknown as TmdbSeriesDetails;

/**
 * Grows with each record, so one made later is also newer. That is why 1x2 wins over 2x1 when two
 * were begun: it is written second.
 */
let minute = 0;
function watched(
  seasonNumber: number,
  episodeNumber: number,
  how: Partial<PlaybackProgressRecord>,
): PlaybackProgressRecord {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: 'tv:1' };
  return {
    ...progressOf('tv:1', how),
    identity: { ...identity, seasonNumber, episodeNumber },
    updatedAt: new Date(2026, 0, 1, 0, minute++),
  };
}

/**
 * Three episodes, then two: after 1x3 comes 2x1, and after 2x2 nothing. The specials, season 0,
 * don't count as a continuation.
 */
const series = seriesWith([1, 3], [2, 2], [0, 4]);
const seen = { completed: true, positionMs: 100 };
const begun = { completed: false, positionMs: 100 };
/**
 * Not completed, yet at position 0, which makes it "next" and not "resume".
 */
const untouched = { completed: false, positionMs: 0 };

test.each([
  ['nothing was watched', [], [1, 1, 'start']],
  ['an episode was begun', [watched(2, 1, begun), watched(1, 1, seen)], [2, 1, 'resume']],
  ['two were begun', [watched(2, 1, begun), watched(1, 2, begun)], [1, 2, 'resume']],
  ['the next one lies ready', [watched(1, 2, untouched)], [1, 2, 'next']],
  ['a season was seen to its end', [watched(1, 3, seen), watched(1, 1, seen)], [2, 1, 'next']],
  ['everything was seen', [watched(2, 2, seen)], [1, 1, 'rewatch']],
] as const)('when %s, Play leads on', (_case, records, [seasonNumber, episodeNumber, kind]) => {
  expect(pickSeriesPlayTarget(series, records)).toEqual({ seasonNumber, episodeNumber, kind });
});

test('who has only specials begins with them', () => {
  // With no season from 1 up, the first one listed is taken, here 0.
  expect(pickSeriesPlayTarget(seriesWith([0, 2]), [])).toMatchObject({ seasonNumber: 0 });
});
