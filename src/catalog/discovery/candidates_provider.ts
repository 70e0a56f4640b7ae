import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { type Ref, streamProvider } from '../../platform/providers/providers.ts';
import { beginStreamSearch, type StreamSearch } from './stream_search.ts';
import { TitleSearch, type WantedTitle } from './title_search.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

/** From the details to the player and back nothing is searched again. */
const KEPT_MS = 60_000;

/** Tells what is found of a title: at once that the search began, in the end all there is. */
export function candidatesProvider(describe: (ref: Ref, search: StreamSearch) => WantedTitle) {
  return streamProvider<TitleStreamCandidates>(
    async (ref, publish, last) => {
      cacheProviderFor(ref, KEPT_MS);
      const search = await beginStreamSearch(ref, publish, last?.groups);
      const hasSources = search.indexed.length + search.addons.length > 0;
      if (hasSources) await new TitleSearch(search, describe(ref, search)).run();
    },
    { auto: true },
  );
}
