import type { Reader } from '../../platform/providers/providers.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import { type ContentIdentity, titleOf } from '../../watch_state/content_identity.ts';
import { spokenIn } from '../candidates/index_candidate.ts';
import { languageToHear, versionWatched } from '../ranking/chosen_stream.ts';
import { isHeardIn, wantedLanguage } from '../ranking/compare_candidates.ts';
import { candidateRankingProvider } from '../ranking/rank_stream_candidates.ts';
import {
  type IndexedEpisodeMatch,
  matchEpisodesByTitle,
  matchMoviesByTitle,
} from '../search_index/match_by_title.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { cutVariants, titleVariants } from '../search_index/title_match.ts';

const MAX_ROWS = 128;

/**
 * Whether it may change what plays when a title came out: a source tells the year of something that is called so, or
 * nothing that is called so may be in the language to hear it in, and other names will have to do.
 */
export async function isYearWanted(
  providers: Reader,
  identity: ContentIdentity,
  title: string,
): Promise<boolean> {
  const kind = identity.mediaType === 'episode' ? 'series' : 'movie';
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
  const own = wantedLanguage(providers.read(candidateRankingProvider));
  const language = languageToHear(await versionWatched(providers, titleOf(identity)), own);
  const isEnough = ({ entry, confidence, matchedTitle }: IndexedEpisodeMatch): boolean => {
    const spoken = spokenIn(entry, matchedTitle);
    const mayBeHeard = spoken.languageSignal === 'neutral' || isHeardIn(spoken, language);
    return confidence === 1 && (language === undefined || mayBeHeard);
  };
  return !found.some(isEnough) || found.some(({ year }) => year !== undefined);
}
