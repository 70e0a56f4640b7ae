import { REGION_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { languagesOfAlikeGroups } from './alike_groups.ts';
import { groupTitleLanguageVerdict } from './group_language.ts';
import { tagsInGroup } from './group_tags.ts';
import { isIgnoredTag, leadingTitleTag } from './language_tags.ts';

const DOMINANT_SHARE_PERCENT = 70;

/** How one source names languages, learned from its group titles. */
export interface LanguageHints {
  /** Lower-case tags that groups carry. */
  readonly tagsSeen: ReadonlySet<string>;
  /** The tags that named the same single language wherever they led a group. */
  readonly tagLanguages: ReadonlyMap<string, LanguageCodes>;
  readonly dominantLanguage?: string;
  /** By their titles, the languages of groups that only the others tell. */
  readonly groupLanguages: ReadonlyMap<string, LanguageCodes>;
}

export const LanguageHints = {
  /** A source whose groups say nothing. Having no hints at all is another thing: see `languagesForTag`. */
  empty: {
    tagsSeen: new Set(),
    tagLanguages: new Map(),
    groupLanguages: new Map(),
  } as LanguageHints,

  fromGroupTitles(groupTitles: readonly string[]): LanguageHints {
    const tagsSeen = new Set<string>();
    const tagLanguages = new Map<string, Set<string>>();
    const mentions = new Map<string, number>();
    const groupLanguages = languagesOfAlikeGroups(groupTitles);
    for (const groupTitle of groupTitles) {
      const tag = leadingTitleTag(groupTitle)?.toLowerCase();
      if (tag !== undefined && !isIgnoredTag(tag)) tagsSeen.add(tag);
      const languages =
        groupLanguages.get(groupTitle) ?? groupTitleLanguageVerdict(groupTitle.trim()).languages;
      if (languages.size === 0) continue;
      const others = tagsInGroup(groupTitle).filter((other) => other.tag !== tag);
      for (const other of others) tagsSeen.add(other.tag);
      for (const language of languages) mentions.set(language, (mentions.get(language) ?? 0) + 1);
      // "VOD | FR" says nothing of "VOD".
      const isTold = tag !== undefined && others.length === 0 && !REGION_TAGS.has(tag);
      if (isTold && languages.size === 1) {
        tagLanguages.set(tag, new Set([...(tagLanguages.get(tag) ?? []), ...languages]));
      }
    }
    return {
      tagsSeen,
      tagLanguages: new Map([...tagLanguages].filter(([, languages]) => languages.size === 1)),
      dominantLanguage: dominantLanguageOf(mentions),
      groupLanguages,
    };
  },
};

function dominantLanguageOf(mentions: ReadonlyMap<string, number>): string | undefined {
  let total = 0;
  let dominant: string | undefined;
  let most = 0;
  for (const [language, count] of mentions) {
    total += count;
    if (count > most) [dominant, most] = [language, count];
  }
  return most * 100 >= total * DOMINANT_SHARE_PERCENT ? dominant : undefined;
}
