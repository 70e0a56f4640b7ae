import { type IndexedEpisodeMatch, leaveOpen } from '../search_index/match_by_title.ts';
import { titleVariants } from '../search_index/title_match.ts';
import { isAlone, isOfYear, isOther, type KnownTitle } from './known_title.ts';

/**
 * Without the number itself, what may be another title is left open where the film database knows one of that name. It may
 * be one that has another's number, which may be wrong, and one without a year where its source lists another of that
 * name. What is called otherwise than the title may be one, too, beside what is called so: that must be known not to be.
 */
export async function doubtNamesakes(
  matches: readonly IndexedEpisodeMatch[],
  findListed: () => Promise<readonly IndexedEpisodeMatch[]>,
  title: KnownTitle,
): Promise<IndexedEpisodeMatch[]> {
  const sure = matches.filter(({ confidence }) => confidence === 1);
  const listed = sure.every((match) => isOfYear(match, title)) ? [] : await findListed();
  const names = titleVariants(title.title);
  const hasItsName = ({ matchedTitle = '' }: IndexedEpisodeMatch): boolean =>
    names.includes(matchedTitle);
  const isNamed = sure.some(hasItsName);
  const isBesideOther = ({ entry, year }: IndexedEpisodeMatch): boolean => {
    const own = listed.filter((one) => one.entry.sourceId === entry.sourceId);
    if (year !== undefined || !own.some((one) => isOther(one, title))) return false;
    // Playlists give the year with some episodes only.
    const isOfPlaylist = entry.mediaKind === 'episode' && entry.episodeId === undefined;
    return !isOfPlaylist || !own.some((one) => isOfYear(one, title));
  };
  const answers = sure.map(async (match) => {
    const isCalledOtherwise = isNamed && !hasItsName(match);
    const isDoubtful = isCalledOtherwise || isOther(match, title) || isBesideOther(match);
    return isDoubtful && !(await isAlone(match, title, !isCalledOtherwise)) ? match : undefined;
  });
  const doubtful = new Set(await Promise.all(answers));
  // What is only called alike belongs to other names still less.
  const called = matches.filter((match) => !isNamed || match.confidence === 1 || hasItsName(match));
  return leaveOpen(called, (match) => doubtful.has(match));
}
