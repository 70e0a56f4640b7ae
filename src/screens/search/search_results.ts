import { liveChannelSearchProvider } from '../../live/providers/live_channel_search.ts';
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { type SearchResultItem, searchResultItemOfChannel } from './search_result_item.ts';

const MIN_LETTERS = 2;
const MAX_CHANNELS = 6;
/** Beside titles. */
const MAX_CHANNELS_AMONG_ALL = 2;

/** What the search field suggests for a text. */
export const searchSuggestionsProvider = family((query: string) =>
  asyncProvider<readonly SearchResultItem[]>(
    async (ref) => {
      if (query.trim().length < MIN_LETTERS) return [];
      const found = ref.watch(liveChannelsForQueryProvider(query).future);
      const channels = await found.catch(() => []);
      return channels.slice(0, MAX_CHANNELS_AMONG_ALL).map(searchResultItemOfChannel);
    },
    { auto: true },
  ),
);

/** What it suggests on the live page. */
export const liveChannelResultsProvider = family((query: string) =>
  asyncProvider<readonly SearchResultItem[]>(
    async (ref) => {
      if (query.trim().length < MIN_LETTERS) return [];
      const channels = await ref.watch(liveChannelsForQueryProvider(query).future);
      return channels.slice(0, MAX_CHANNELS).map(searchResultItemOfChannel);
    },
    { auto: true },
  ),
);

export const liveChannelsForQueryProvider = family((query: string) =>
  asyncProvider<readonly LiveChannel[]>(
    (ref) => ref.watch(liveChannelSearchProvider(query.trim().toLowerCase()).future),
    { auto: true },
  ),
);
