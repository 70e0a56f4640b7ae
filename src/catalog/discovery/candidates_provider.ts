import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { type Ref, streamProvider } from '../../platform/providers/providers.ts';
import { beginStreamSearch, type StreamSearch } from './stream_search.ts';
import { TitleSearch, type WantedTitle } from './title_search.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

/** From the details to the player and back nothing is searched again. */
const KEPT_MS = 60_000;
/** Whoever is led from Play to the title's page needs no second search; whoever comes back later may find more. */
const NOTHING_KEPT_MS = 5_000;

/** Tells what is found of a title: at once that the search began, in the end all there is. */
export function candidatesProvider(
  describe: (ref: Ref, search: StreamSearch) => WantedTitle | Promise<WantedTitle>,
) {
  return streamProvider<TitleStreamCandidates>(
    async (ref, publish, last) => {
      const forget = cacheProviderFor(ref, KEPT_MS);
      const search = await beginStreamSearch(ref, publish, last?.groups);
      const hasSources = search.indexed.length + search.addons.length > 0;
      if (!hasSources) return;
      try {
        await new TitleSearch(search, await describe(ref, search)).run();
      } finally {
        // A source that has it may only have been away.
        if (search.progress.isEmpty) ref.onDispose(search.startTimer(NOTHING_KEPT_MS, forget));
      }
    },
    { auto: true },
  );
}
