import { foldTitle } from '../../core/letters/title_accents.ts';
import { GROUP_WORDS, MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import { REGION_TAGS } from '../words/tags.ts';
import { isIgnoredTag, languageForTag, leadingTitleTag } from './language_tags.ts';
import {
  type ContentLanguageVerdict,
  explicit,
  MULTI_LANGUAGE,
  NO_LANGUAGE,
} from './language_verdict.ts';
import { detectScriptLanguage } from './script_language.ts';

const BETWEEN_WORDS = /[^a-z0-9+]+/;

/** Playlists list the titles of a group one after the other. */
let last = { groupTitle: '', verdict: NO_LANGUAGE };

/** The languages that the title of a category or playlist group names. */
export function groupTitleLanguageVerdict(groupTitle: string): ContentLanguageVerdict {
  if (groupTitle !== last.groupTitle) last = { groupTitle, verdict: verdictOn(groupTitle) };
  return last.verdict;
}

function verdictOn(groupTitle: string): ContentLanguageVerdict {
  const words = foldTitle(groupTitle).split(BETWEEN_WORDS);
  const tag = leadingTitleTag(groupTitle)?.toLowerCase() ?? '';
  if (MULTI_LANGUAGE_WORDS.has(tag) || words.some((word) => MULTI_LANGUAGE_WORDS.has(word))) {
    return MULTI_LANGUAGE;
  }

  const region = REGION_TAGS.get(tag);
  const tagLanguage = region || isIgnoredTag(tag) ? undefined : languageForTag(tag);
  if (tagLanguage !== undefined) return explicit(new Set([tagLanguage]));

  const named = new Set(words.flatMap((word) => [...(GROUP_WORDS.get(word) ?? [])]));
  if (named.size > 0) return explicit(named);
  if (region) return explicit(region);

  const scriptLanguage = detectScriptLanguage(groupTitle);
  return scriptLanguage === undefined ? NO_LANGUAGE : explicit(new Set([scriptLanguage]));
}
