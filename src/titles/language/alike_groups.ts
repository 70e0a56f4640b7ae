import { foldTitle } from '../../core/letters/title_accents.ts';
import { MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import { CLEAR_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { kindOf, languagesInGroup, piecesOf, tellsSpoken } from './group_tags.ts';

const IN_CAPITALS = /\b[A-Z]{2,}\b/;

/** Groups that differ in one word only. */
interface Alike {
  readonly tags: Set<string>;
  readonly languages: Map<string, LanguageCodes>;
}

/**
 * What only the other groups of a source tell: "EN ACTION" is English beside "FR ACTION", and so is "MOVIES EN 2024"
 * beside "FILMS FR 2024".
 */
export function languagesOfAlikeGroups(
  groupTitles: readonly string[],
): ReadonlyMap<string, LanguageCodes> {
  const shelves = new Map<string, Alike>();
  for (const groupTitle of groupTitles) {
    // Some playlists have a group for each of their series.
    if (!IN_CAPITALS.test(groupTitle)) continue;
    const words = piecesOf(groupTitle).flatMap((piece) => ['|', ...piece]);
    const tags = words.flatMap((word, place) => {
      const tag = foldTitle(word);
      const languages = word === word.toUpperCase() ? languagesInGroup(tag, groupTitle) : undefined;
      return languages ? [{ place, tag, languages }] : [];
    });
    if (tags.length === 0 || !tellsSpoken(words)) continue;
    const others = words.map((word) => kindOf(word) ?? foldTitle(word));
    if (others.some((word) => MULTI_LANGUAGE_WORDS.has(word))) continue;
    for (const { place, tag, languages } of tags) {
      const key = others.with(place, '·').join(' ');
      const alike = shelves.get(key) ?? { tags: new Set(), languages: new Map() };
      shelves.set(key, alike);
      alike.tags.add(tag);
      alike.languages.set(groupTitle, languages);
    }
  }
  // "CINE DE CASA" and "CINE EN CASA" hold words.
  const told = [...shelves.values()].filter(
    ({ tags }) => tags.size > 1 && [...tags].some((tag) => CLEAR_TAGS.has(tag)),
  );
  return new Map(told.flatMap(({ languages }) => [...languages]));
}
