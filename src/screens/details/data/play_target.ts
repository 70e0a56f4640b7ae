import {
  type EpisodePosition,
  nextEpisodeAfter,
} from '../../../catalog/episodes/adjacent_episode.ts';
import type { TmdbSeriesDetails } from '../../../catalog/tmdb/tmdb_titles.ts';
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { compareSeasonEpisode } from '../../../watch_state/content_identity.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';

export const SeriesPlayTargetKind = enumeration('SeriesPlayTargetKind', [
  /** Goes on where it was left. */
  'resume',
  /** The episode after the last one watched. */
  'next',
  /** Nothing was watched yet. */
  'start',
  /** Everything was. */
  'rewatch',
]);
export type SeriesPlayTargetKind = ValueOf<typeof SeriesPlayTargetKind>;

/** The episode that a series' page plays at one press. */
export interface SeasonEpisodeRef extends EpisodePosition {
  readonly kind: SeriesPlayTargetKind;
}

export function pickSeriesPlayTarget(
  series: TmdbSeriesDetails,
  records: readonly PlaybackProgressRecord[],
): SeasonEpisodeRef {
  const episodes = records.filter((record) => positionOf(record) !== undefined);
  const [begun] = episodes
    .filter(({ completed }) => !completed)
    .toSorted((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime());
  // Marking an episode as watched lays the next one ready at its start.
  if (begun) return { ...positionOf(begun)!, kind: begun.positionMs > 0 ? 'resume' : 'next' };

  const first = { seasonNumber: defaultSeasonOf(series), episodeNumber: 1 };
  const furthest = episodes.toSorted((a, b) => compareSeasonEpisode(a.identity, b.identity)).at(-1);
  if (!furthest) return { ...first, kind: 'start' };
  const next = nextEpisodeAfter(series, positionOf(furthest)!);
  return next ? { ...next, kind: 'next' } : { ...first, kind: 'rewatch' };
}

function positionOf({ identity }: PlaybackProgressRecord): EpisodePosition | undefined {
  const { seasonNumber, episodeNumber } = identity;
  return seasonNumber === undefined || episodeNumber === undefined
    ? undefined
    : { seasonNumber, episodeNumber };
}

/** Specials come last. */
function defaultSeasonOf({ seasons }: TmdbSeriesDetails): number {
  const numbers = seasons.map(({ seasonNumber }) => seasonNumber);
  const regular = numbers.filter((number) => number >= 1);
  return regular.length > 0 ? Math.min(...regular) : (numbers[0] ?? 1);
}
