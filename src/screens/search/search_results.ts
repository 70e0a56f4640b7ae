/*
 * Looks up what the search field suggests, in one form for titles with channels and in another for
 * channels alone. Both give nothing for texts below the minimum length and take their channels
 * from the same provider, which evens out blanks and case. Titles and channels are looked for at
 * the same time, and in the mixed list neither can spoil the other: a failure on one side counts
 * as an empty answer.
 */
import { searchFilmDatabase } from '../../catalog/search/search_film_database.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { liveChannelSearchProvider } from '../../live/channels/live_channel_search.ts';
import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import {
  type SearchResultItem,
  searchResultItemOfCatalogItem,
  searchResultItemsOfChannels,
} from './search_result_item.ts';

/**
 * Counted after trimming, so blanks don't help a single letter to a search.
 */
const MIN_LETTERS = 2;
const MAX_CHANNELS = 6;
const MAX_TITLES = 4;
/** Beside titles. */
const MAX_CHANNELS_AMONG_ALL = 2;
/** How long the channels wait for the film database. */
const PATIENCE_MS = 3_000;

/** What the search field suggests for a text: titles first. */
export const searchSuggestionsProvider = family((query: string) =>
  asyncProvider<readonly SearchResultItem[]>(
    async (ref) => {
      const typed = query.trim();
      if (typed.length < MIN_LETTERS) return [];
      const texts = lookupOrvyL10n(ref.watch(uiLocaleProvider));
      // Started but not yet awaited, so the film database works while the channels are read. With
      // five titles and three channels, the list becomes four titles followed by two channels.
      const titles = findTitles(ref, typed);
      const channels = await ref.watch(liveChannelsForQueryProvider(query).future).catch(() => []);
      return [
        ...(await titles)
          .slice(0, MAX_TITLES)
          .map((title) => searchResultItemOfCatalogItem(title, texts)),
        ...searchResultItemsOfChannels(channels.slice(0, MAX_CHANNELS_AMONG_ALL), texts),
      ];
    },
    { auto: true },
  ),
);

/** What the film database knows; nothing when it fails or takes too long. */
async function findTitles(ref: Ref, typed: string): Promise<readonly TmdbListItem[]> {
  // Does nothing until the timer exists. The promise below runs its function at once, so the real
  // cancel is in place before the race begins.
  let cancel = (): void => undefined;
  const patience = new Promise<readonly TmdbListItem[]>((resolve) => {
    cancel = ref.read(timerProvider)(PATIENCE_MS, () => resolve([]));
  });
  // Whichever settles first wins, and a later answer from the film database is ignored. The timer
  // is cancelled either way, so it does not outlive a quick answer.
  return Promise.race([searchFilmDatabase(ref, typed).catch(() => []), patience]).finally(cancel);
}

/** What it suggests on the live page. */
export const liveChannelResultsProvider = family((query: string) =>
  asyncProvider<readonly SearchResultItem[]>(
    async (ref) => {
      if (query.trim().length < MIN_LETTERS) return [];
      const texts = lookupOrvyL10n(ref.watch(uiLocaleProvider));
      // Unlike in the mixed list, a failed search is not caught here and reaches whoever reads
      // this provider.
      const channels = await ref.watch(liveChannelsForQueryProvider(query).future);
      return searchResultItemsOfChannels(channels.slice(0, MAX_CHANNELS), texts);
    },
    { auto: true },
  ),
);

/**
 * Trimmed and in lower case, " NEWS " and "news" lead to the same search underneath.
 */
export const liveChannelsForQueryProvider = family((query: string) =>
  asyncProvider<readonly LiveChannel[]>(
    (ref) => ref.watch(liveChannelSearchProvider(query.trim().toLowerCase()).future),
    { auto: true },
  ),
);
