import { continueWatchingProvider } from '../../account/watching/continue_watching.ts';
import { isSure } from '../../catalog/candidates/match_rank.ts';
import type { TitleStreamCandidates } from '../../catalog/discovery/title_stream_candidates.ts';
import { ownEntryId } from '../../catalog/own_titles/own_entries.ts';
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
  const { value: watched = [] } = useProvider(continueWatchingProvider);
  const { value: favorites = [] } = useProvider(favoriteRecordsProvider);
  const streams = found?.groups.flatMap(({ candidates }) => candidates.filter(isSure)) ?? [];
  const ids = new Set<string | undefined>(streams.map(({ id }) => id));
  const isElsewhere = ({ contentId }: { readonly contentId: string }) =>
    contentId !== film.key && ids.has(ownEntryId(contentId));
  const isStarred = favorites.some(({ contentId }) => contentId === film.key);
  const stars = favorites.filter(isElsewhere);
  return {
    places: watched.filter(({ identity }) => isElsewhere(identity)),
    starred: [
      ...(isStarred ? [film] : []),
      ...stars.map((star) => ({ ...film, key: star.contentId, provider: star.provider })),
    ],
  };
}
