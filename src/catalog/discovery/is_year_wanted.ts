import type { Reader } from '../../platform/providers/providers.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import { matchEpisodesByTitle, matchMoviesByTitle } from '../search_index/match_by_title.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { cutVariants, titleVariants } from '../search_index/title_match.ts';

const MAX_ROWS = 128;

/**
 * Whether it may change what plays when a title came out: a source tells the year of something that is called so, or
 * nothing is called so, and other names will have to do.
 */
export async function isYearWanted(
  providers: Reader,
  kind: 'movie' | 'series',
  title: string,
): Promise<boolean> {
  const sources = await providers.read(reachableSourcesProvider.future);
  const sourceIds = sources.map(({ id }) => id);
  const entries = await providers
    .read(searchIndexRepositoryProvider)
    .searchTitles(kind, titleVariants(title), sourceIds, {
      names: cutVariants([title]),
      limit: MAX_ROWS,
    });
  const match = kind === 'movie' ? matchMoviesByTitle : matchEpisodesByTitle;
  const found = match(entries, { title, alternativeTitles: [] });
  const isCalledSo = found.some(({ confidence }) => confidence === 1);
  return !isCalledSo || found.some(({ year }) => year !== undefined);
}
