import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { type Ref, streamProvider } from '../../platform/providers/providers.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { presentStreamProvider } from '../playback/present_stream.ts';
import { languageToHear, versionWatched, type WatchedVersion } from '../ranking/chosen_stream.ts';
import type { TitleFacts } from './index_search.ts';
import { beginStreamSearch, type StreamSearch } from './stream_search.ts';
import { TitleSearch, type WantedTitle } from './title_search.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

/** From the details to the player and back nothing is searched again. */
const KEPT_MS = 60_000;
/** Whoever is led from Play to the title's page needs no second search; whoever comes back later may find more. */
const NOTHING_KEPT_MS = 5_000;

/** Also from what people watch the title in. */
type Describe = (ref: Ref, search: StreamSearch, watched: WatchedVersion) => WantedTitle;

/** Tells what is found of a title: at once that the search began, in the end all there is. */
export function candidatesProvider(
  title: Pick<ProgressLookupKey, 'mediaType' | 'contentId'>,
  describe: Describe,
) {
  return streamProvider<TitleStreamCandidates>(
    async (ref, publish, last) => {
      const forget = cacheProviderFor(ref, KEPT_MS);
      const search = await beginStreamSearch(ref, publish, last?.candidates);
      const hasSources = search.indexed.length + search.addons.length > 0;
      if (!hasSources) return;
      ref.listen(presentStreamProvider, (_, left) => {
        if (left && search.progress.hadToFetch(left)) ref.invalidateSelf();
      });
      const before = await versionWatched(ref, title);
      if (!search.isWanted()) return;
      try {
        const wanted = knownAs(describe(ref, search, before), before.version?.name);
        const language = wanted.language ?? languageToHear(before, search.language);
        await new TitleSearch(search, { ...wanted, language }).run();
      } finally {
        // A source that has it may only have been away.
        if (search.progress.isEmpty) ref.onDispose(search.startTimer(NOTHING_KEPT_MS, forget));
      }
    },
    { auto: true },
  );
}

/** The name that led to it last time counts at once, not only when the film database has told it again. */
function knownAs(wanted: WantedTitle, name: string | undefined): WantedTitle {
  if (name === undefined) return wanted;
  const withName = (facts: TitleFacts): TitleFacts => ({
    ...facts,
    otherTitles: [...new Set([...facts.otherTitles, name])],
  });
  const named = { findMatches: (facts: TitleFacts) => wanted.findMatches(withName(facts)) };
  if (!wanted.readMore) return { ...wanted, ...named };
  return {
    ...wanted,
    ...named,
    readMore: async (panel, facts, language) =>
      (await wanted.readMore?.(panel, withName(facts), language)) ?? false,
  };
}
