import { asyncProvider, family, type Reader } from '../../platform/providers/providers.ts';
import { countryOfSeries } from '../../titles/names/country_in_brackets.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { wantedLanguage } from '../ranking/compare_candidates.ts';
import { candidateRankingProvider } from '../ranking/rank_stream_candidates.ts';
import { searchIndexLookupProvider } from '../search_index/search_index_providers.ts';
import { versionOfEntry } from './index_candidate.ts';
import type { StreamCandidate } from './stream_candidate.ts';

/** A stream that a title was played from, and the series that it belongs to in its source. */
export interface ChosenStream extends Partial<
  Pick<StreamCandidate, 'id' | 'sourceId' | 'seriesId' | 'country'>
> {
  /** The index doesn't have it: it is an addon's, or its panel was read anew. */
  readonly isGone?: boolean;
  /** What to go on in. */
  readonly version?: PlayedVersion;
}

/** What people last stayed with in a title, any episode of a series. */
export const lastChosenStreamProvider = family((title: ProgressLookupKey) =>
  asyncProvider<ChosenStream>(
    async (ref) => {
      const wanted = ref.watch(candidateRankingProvider, wantedLanguage);
      const records = await ref.watch(titleProgressEntriesProvider(title).future);
      const [last] = records
        .filter(({ lastCandidateId }) => lastCandidateId !== undefined)
        .toSorted((a, b) => keptAt(b) - keptAt(a));
      const chosen = await findChosenStream(ref, last?.lastCandidateId, last?.lastVersion);
      // Whoever wishes for another language since means every title.
      const { wantedLanguage: before = wanted } = last?.lastVersion ?? {};
      if (before === wanted) return chosen;
      const { id, sourceId, seriesId, country } = chosen;
      return { id, sourceId, seriesId, country };
    },
    { auto: true },
  ),
);

/** In what people watch a title of the film database. */
export async function versionWatched(
  providers: Reader,
  title: Omit<ProgressLookupKey, 'provider'>,
): Promise<PlayedVersion | undefined> {
  const last = lastChosenStreamProvider({ ...title, provider: 'tmdb' });
  const { version } = await providers.read(last.future).catch((): ChosenStream => ({}));
  return version;
}

/** An episode may have been looked at since, without anybody staying. */
function keptAt({ lastVersion, updatedAt }: PlaybackProgressRecord): number {
  return lastVersion?.keptAt ?? updatedAt.getTime();
}

/** The version is looked up where it isn't known, as on another device. */
export async function findChosenStream(
  providers: Reader,
  id = '',
  known?: PlayedVersion,
): Promise<ChosenStream> {
  const entry = await providers.read(searchIndexLookupProvider)(id);
  if (!entry) return { id, isGone: true, version: known };
  const { sourceId, seriesId, seriesTitle } = entry;
  const country = countryOfSeries(seriesTitle);
  return { id, sourceId, seriesId, country, version: known ?? versionOfEntry(entry) };
}
