import { continueWatchingProvider } from '../../../account/watching/continue_watching.ts';
import { listItemFromSnapshot } from '../../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { isSignedInProvider } from '../../../core/session/is_signed_in.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { type AsyncValue, provider, sameValue } from '../../../platform/providers/providers.ts';
import type { ContentSnapshot } from '../../../watch_state/content_snapshot.ts';
import { favoriteRecordsProvider } from '../../../watch_state/favorite_records_provider.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';
import { hasPlaceholderTitle } from '../../../watch_state/snapshot_quality.ts';

const MAX_ENTRIES = 20;

/** A film, or the episode of a series, that somebody can go on with. */
export interface ContinueWatchingEntry {
  /** That of the film or the series. */
  readonly contentId: string;
  readonly shown: ContentSnapshot;
  readonly progress: PlaybackProgressRecord;
}

// Both live as long as the app: a page that got them a moment later would first be too short to scroll.

/** Of each title the episode watched last. */
export const homeContinueEntriesProvider = provider<readonly ContinueWatchingEntry[]>(
  (ref) => {
    const entries = new Map<string, ContinueWatchingEntry>();
    for (const progress of ref.watch(continueWatchingProvider).value ?? []) {
      const { snapshot: shown, identity } = progress;
      // What comes from another device has but its id at first, which may hold an address and its password.
      if (hasPlaceholderTitle(shown, identity.contentId)) continue;
      const key = [shown.provider, shown.mediaType, identity.contentId].join('|');
      if (!entries.has(key)) entries.set(key, { contentId: identity.contentId, shown, progress });
    }
    return [...entries.values()].slice(0, MAX_ENTRIES);
  },
  { equals: sameValue },
);

/** The newest films and series among the favourites. */
export const homeFavoritesProvider = provider<readonly TmdbListItem[]>(
  (ref) =>
    (ref.watch(favoriteRecordsProvider).value ?? [])
      .filter(({ mediaType }) => mediaType !== 'live')
      .filter(({ snapshot, contentId }) => !hasPlaceholderTitle(snapshot, contentId))
      .slice(0, MAX_ENTRIES)
      .map(({ snapshot, provider: by, mediaType, contentId }) =>
        // What a favourite is known by: its snapshot may tell otherwise.
        listItemFromSnapshot({ ...snapshot, provider: by, mediaType }, contentId),
      ),
  { equals: sameValue },
);

/** They are read for the first time, which takes a moment. */
export const homeListsReadingProvider = provider(
  (ref) => {
    const isInProgressLoading = ref.watch(continueWatchingProvider, isFirstLoad);
    const areFavoritesLoading = ref.watch(favoriteRecordsProvider, isFirstLoad);
    return isInProgressLoading || areFavoritesLoading;
  },
  { auto: true },
);

/** Whether one of them may still bring something for the first time. */
export const homeListsLoadingProvider = provider(
  (ref) =>
    (ref.watch(isSignedInProvider) && !ref.watch(selectedProfileIdProvider)) ||
    ref.watch(homeListsReadingProvider),
  { auto: true },
);

export function isFirstLoad({ isLoading, hasValue }: AsyncValue<unknown>): boolean {
  return isLoading && !hasValue;
}
