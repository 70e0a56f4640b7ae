import { groupTitleLanguageVerdict } from './group_language.ts';
import type { LanguageHints } from './language_hints.ts';
import { groupPrefixTag, isIgnoredTag, leadingTitleTag } from './language_tags.ts';
import {
  type ContentLanguageVerdict,
  explicit,
  languageWordsOf,
  MULTI_LANGUAGE,
  NO_LANGUAGE,
} from './language_verdict.ts';
import { languagesForTag } from './languages_for_tag.ts';
import { detectScriptLanguage } from './script_language.ts';
import { MULTI_LANGUAGE_WORDS, TITLE_LANGUAGE_MARKERS } from './words/language_words.ts';
import { REGION_TAGS } from './words/tags.ts';

/**
 * The languages of a catalogue item. Clear words in the title come first, then its leading tag, its
 * group, the tag of a region, its script, and at last what most of the source is in.
 */
export function detectContentLanguage(
  groupTitle: string | undefined,
  title: string,
  hints?: LanguageHints,
): ContentLanguageVerdict {
  const marked = languageFromTitleMarkers(title);
  if (marked) return marked;

  const leadingTag = leadingTitleTag(title)?.toLowerCase() ?? '';
  const tag = isIgnoredTag(leadingTag) ? '' : leadingTag;
  if (MULTI_LANGUAGE_WORDS.has(tag)) return MULTI_LANGUAGE;
  const tagLanguages = languagesForTag(tag, groupPrefixTag(groupTitle), hints);
  if (tagLanguages.size > 0 && !REGION_TAGS.has(tag)) return explicit(tagLanguages);

  if (groupTitle) {
    const verdict = groupTitleLanguageVerdict(groupTitle);
    if (verdict.signal === 'explicit') return verdict;
  }
  if (tagLanguages.size > 0) return explicit(tagLanguages);

  const scriptLanguage = detectScriptLanguage(title);
  if (scriptLanguage !== undefined) return explicit(new Set([scriptLanguage]));
  return hints?.dominantLanguage
    ? { signal: 'neutral', languages: new Set([hints.dominantLanguage]), multi: false }
    : NO_LANGUAGE;
}

/** What a clear word anywhere in the title says ("VOSTFR", "MULTI"); the first one counts. */
export function languageFromTitleMarkers(title: string): ContentLanguageVerdict | undefined {
  for (const word of languageWordsOf(title)) {
    // "Dual" occurs in titles.
    if (word !== 'dual' && MULTI_LANGUAGE_WORDS.has(word)) return MULTI_LANGUAGE;
    const languages = TITLE_LANGUAGE_MARKERS.get(word);
    if (languages) return explicit(languages);
  }
  return undefined;
}
