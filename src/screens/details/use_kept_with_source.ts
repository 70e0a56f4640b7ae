import { useMemo } from 'react';
import { continueWatchingProvider } from '../../account/watching/continue_watching.ts';
import { isSure } from '../../catalog/candidates/match_rank.ts';
import type { TitleStreamCandidates } from '../../catalog/discovery/title_stream_candidates.ts';
import {
  type KeptTitle,
  starredTitle,
  watchedTitle,
} from '../../catalog/own_titles/kept_titles.ts';
import { calledAlike } from '../../catalog/own_titles/moved_film.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';

interface KeptWithSource {
  /** Where the film was left, the last watched first. */
  readonly places: readonly PlaybackProgressRecord[];
  /** The film as each of its stars knows it, its own first. */
  readonly starred: readonly TmdbListItem[];
}

/**
 * What people kept of a film while only a source was known to have it is under the id of that entry, which is one of
 * the film's streams.
 */
export function useKeptWithSource(
  film: TmdbListItem,
  found: TitleStreamCandidates | undefined,
): KeptWithSource {
  const { value: watched } = useProvider(continueWatchingProvider);
  const { value: favorites } = useProvider(favoriteRecordsProvider);
  // People may have hundreds of favourites, and each is compared with each stream.
  const { places, stars } = useMemo(() => {
    const streams = found?.candidates.filter(isSure) ?? [];
    const isOfFilm = (kept: KeptTitle): boolean =>
      streams.some(({ id }) => id === kept.entryId) || calledAlike(kept, streams).length > 0;
    return {
      places: (watched ?? []).filter(
        (record) => record.identity.contentId !== film.key && watchedTitle(record).some(isOfFilm),
      ),
      stars: (favorites ?? []).filter(
        (star) => star.contentId !== film.key && starredTitle(star).some(isOfFilm),
      ),
    };
  }, [film.key, found, watched, favorites]);
  const isStarred = favorites?.some(({ contentId }) => contentId === film.key);
  return {
    places,
    starred: [
      ...(isStarred ? [film] : []),
      ...stars.map((star) => ({ ...film, key: star.contentId, provider: star.provider })),
    ],
  };
}
