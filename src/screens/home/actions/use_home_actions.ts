import { useMemo } from 'react';
import { listItemFromSnapshot } from '../../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { openTitleDetails, openTitleInfo } from '../../titles/open_title_details.ts';
import { useToggleFavorite } from '../../titles/use_toggle_favorite.ts';
import type { ContinueWatchingEntry } from '../data/home_lists.ts';
import { clearContinueEntryProgress } from './clear_entry_progress.ts';
import { openHomeItemOrPlay } from './play_home_title.ts';
import { resumeContinueEntry } from './resume_continue_entry.ts';

/** What people do on the home; the same object as long as the page lives. */
export interface HomeActions {
  readonly openTitle: (title: TmdbListItem, heroTag?: string) => void;
  /** A series opens its page. */
  readonly playTitle: (title: TmdbListItem) => void;
  readonly toggleFavorite: (title: TmdbListItem) => void;
  readonly resume: (entry: ContinueWatchingEntry) => void;
  readonly openEntry: (entry: ContinueWatchingEntry) => void;
  /** Asks first. */
  readonly clearEntry: (entry: ContinueWatchingEntry) => void;
}

export function useHomeActions(): HomeActions {
  const providers = useProviders();
  const page = usePage();
  const toggleFavorite = useToggleFavorite();
  return useMemo(() => {
    if (!page) throw new Error('The home lies on a page.');
    return {
      openTitle: (title, heroTag) => openTitleDetails(providers, page, title, heroTag),
      playTitle: (title) => openHomeItemOrPlay(providers, page, title),
      toggleFavorite,
      resume: (entry) => void resumeContinueEntry(providers, page, entry),
      openEntry({ shown, contentId, progress }) {
        const { provider } = progress.identity;
        openTitleInfo(providers, page, listItemFromSnapshot({ ...shown, provider }, contentId));
      },
      clearEntry: (entry) => void clearContinueEntryProgress(providers, page.router, entry),
    };
  }, [providers, page, toggleFavorite]);
}
