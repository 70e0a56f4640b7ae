import { AMBIGUOUS_TAGS, LANGUAGE_TAGS, REGION_TAGS, TAGS_BY_GROUP_PREFIX } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import type { LanguageHints } from './language_hints.ts';

const NO_LANGUAGES: LanguageCodes = new Set();

/**
 * The languages of a lower-case tag, read in the light of its group and source. Without hints a tag
 * that is also an English word counts; with hints only when the source's groups carry it too.
 */
export function languagesForTag(
  tag: string,
  groupPrefix: string | undefined,
  hints: LanguageHints | undefined,
): LanguageCodes {
  const scoped = TAGS_BY_GROUP_PREFIX.get(groupPrefix ?? '')?.get(tag);
  const known = scoped ?? hints?.tagLanguages.get(tag);
  if (known) return known;
  if (hints && AMBIGUOUS_TAGS.has(tag) && !hints.tagsSeen.has(tag)) return NO_LANGUAGES;
  return LANGUAGE_TAGS.get(tag) ?? REGION_TAGS.get(tag) ?? NO_LANGUAGES;
}
