/*
 * Joins two lookups for one query, titles and live channels, into a single result. Either may come
 * first, and what is there is handed on without waiting for the other. A retry asks for the titles
 * again and leaves the channels alone.
 */
import { SourceAvailability } from '../../catalog/search/source_availability.ts';
import { sourceAvailabilityProvider } from '../../catalog/search/source_availability_provider.ts';
import type { AsyncValue } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveChannelsForQueryProvider } from './search_results.ts';

export interface SearchResults {
  /** Only both halves of a search together can find nothing. */
  readonly state: 'searching' | 'found' | 'nothing' | 'failed';
  /** Found at once, while the film database may take its time. */
  readonly channels: readonly LiveChannel[];
  readonly titles: SourceAvailability;
  /**
   * False during a reload that still has earlier titles.
   */
  readonly isAwaitingTitles: boolean;
  /** Why there are no titles. */
  readonly error: unknown;
  readonly retry: () => void;
}

export function useSearchResults(query: string): SearchResults {
  const providers = useProviders();
  const known = useProvider(sourceAvailabilityProvider(query));
  const live = useProvider(liveChannelsForQueryProvider(query));
  const channels = live.value ?? [];
  const titles = known.value ?? SourceAvailability.empty;
  const isAwaitingTitles = isAwaited(known);
  // The order of the checks matters: anything found outranks a failure, so channels stay when the
  // titles fail, and failed titles outrank channels that are still awaited.
  const state = () => {
    if (channels.length > 0 || !SourceAvailability.isEmpty(titles)) return 'found';
    if (known.hasError) return 'failed';
    return isAwaitingTitles || isAwaited(live) ? 'searching' : 'nothing';
  };
  return {
    state: state(),
    channels,
    titles,
    isAwaitingTitles,
    error: known.hasError ? known.error : undefined,
    retry: () => providers.invalidate(sourceAvailabilityProvider(query)),
  };
}

function isAwaited({ isLoading, hasValue }: AsyncValue<unknown>): boolean {
  return isLoading && !hasValue;
}
