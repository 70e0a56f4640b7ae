import { asyncProvider, family, type Reader } from '../../platform/providers/providers.ts';
import { countryOfSeries } from '../../titles/names/country_in_brackets.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { searchIndexLookupProvider } from '../search_index/search_index_providers.ts';
import type { StreamCandidate } from './stream_candidate.ts';

/** A stream that a title was played from, and the series that it belongs to in its source. */
export type ChosenStream = Partial<
  Pick<StreamCandidate, 'id' | 'sourceId' | 'seriesId' | 'country'>
>;

/** What a title was last played from, any episode of a series. */
export const lastChosenStreamProvider = family((title: ProgressLookupKey) =>
  asyncProvider<ChosenStream>(
    async (ref) => {
      const records = await ref.watch(titleProgressEntriesProvider(title).future);
      const [last] = records
        .filter(({ lastCandidateId }) => lastCandidateId !== undefined)
        .toSorted((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime());
      return findChosenStream(ref, last?.lastCandidateId);
    },
    { auto: true },
  ),
);

export async function findChosenStream(providers: Reader, id = ''): Promise<ChosenStream> {
  const entry = await providers.read(searchIndexLookupProvider)(id);
  const country = countryOfSeries(entry?.seriesTitle);
  return { id, sourceId: entry?.sourceId, seriesId: entry?.seriesId, country };
}
