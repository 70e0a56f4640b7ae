import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  GROUP_WORDS,
  MULTI_LANGUAGE_WORDS,
  TITLE_LANGUAGE_MARKERS,
} from '../words/language_words.ts';
import { AMBIGUOUS_TAGS, LANGUAGE_TAGS, REGION_TAGS } from '../words/tags.ts';
import { groupTitleLanguageVerdict } from './group_language.ts';
import { isOfFile, kindOf } from './group_tags.ts';
import type { LanguageHints } from './language_hints.ts';
import { tellsLanguage } from './language_names.ts';
import { groupPrefixTag, isIgnoredTag, leadingTitleTag } from './language_tags.ts';
import {
  type ContentLanguageVerdict,
  explicit,
  MULTI_LANGUAGE,
  NO_LANGUAGE,
} from './language_verdict.ts';
import { languagesForTag } from './languages_for_tag.ts';
import { detectScriptLanguage } from './script_language.ts';

const CLEAR_WORDS = [...MULTI_LANGUAGE_WORDS, ...TITLE_LANGUAGE_MARKERS.keys()]
  // "Dual" occurs in titles.
  .filter((word) => word !== 'dual');
/** Hardly any title has one, so a search is much faster than a look at every word. */
const CLEAR_WORD = new RegExp(`(?<![a-z0-9+])(?:${CLEAR_WORDS.join('|')})(?![a-z0-9+])`);

const SEVERAL_WORDS = /\S\s+\S/;
const SMALL_LETTER = /\p{Ll}/u;
const WORDS = /[\p{L}\p{N}]+/gu;
const IN_BRACKETS = /[([]\p{L}/u;
const LETTER = /\p{L}/u;
/** A year, or the number of a season. */
const BEHIND_NAME = /[^\p{L}\p{N}]+(?:(?:19|20)\d\d|s\d+)(?!\p{L}).*$/iu;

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
    const told = hints?.groupLanguages.get(groupTitle);
    const verdict = told ? explicit(told) : groupTitleLanguageVerdict(groupTitle);
    if (verdict.signal === 'explicit' && !isGroupOfSeries(groupTitle, title)) return verdict;
  }
  if (tagLanguages.size > 0) return explicit(tagLanguages);

  const scriptLanguage = detectScriptLanguage(title);
  if (scriptLanguage !== undefined) return explicit(new Set([scriptLanguage]));
  return hints?.dominantLanguage
    ? { signal: 'neutral', languages: new Set([hints.dominantLanguage]), multi: false }
    : NO_LANGUAGE;
}

/**
 * Some playlists have a group for each of their series, and "Narcos: Mexico" isn't in Spanish for its name; but
 * "Dexter VF" is in French.
 */
function isGroupOfSeries(groupTitle: string, title: string): boolean {
  const name = groupTitle.replace(BEHIND_NAME, '');
  if (!SEVERAL_WORDS.test(name)) return false;
  const written = foldTitle(title);
  const key = foldTitle(name);
  return (
    written.startsWith(key) &&
    !LETTER.test(written.charAt(key.length)) &&
    // "FRENCH MOVIES - Film"
    !key.split(' ').some(kindOf) &&
    !hasLanguageBesideName(name)
  );
}

/** "FR Dexter", "Dexter (IT)" and "Dexter German HD", but not "Russian Doll". */
function hasLanguageBesideName(name: string): boolean {
  if (IN_BRACKETS.test(name)) return true;
  const all = name.match(WORDS) ?? [];
  const words = all.filter((word) => isLanguage(word) || !isOfFile(word));
  return isClearTag(words[0]) || isLanguage(words.at(-1));
}

function isLanguage(word = ''): boolean {
  const key = foldTitle(word);
  return isClearTag(word) || tellsLanguage(key) || GROUP_WORDS.has(key);
}

function isClearTag(word = ''): boolean {
  const key = foldTitle(word);
  return !SMALL_LETTER.test(word) && LANGUAGE_TAGS.has(key) && !AMBIGUOUS_TAGS.has(key);
}

/** What a clear word anywhere in the title says ("VOSTFR", "MULTI"); the first one counts. */
export function languageFromTitleMarkers(title: string): ContentLanguageVerdict | undefined {
  const [word] = CLEAR_WORD.exec(foldTitle(title)) ?? [];
  if (word === undefined) return undefined;
  const languages = TITLE_LANGUAGE_MARKERS.get(word);
  return languages ? explicit(languages) : MULTI_LANGUAGE;
}
