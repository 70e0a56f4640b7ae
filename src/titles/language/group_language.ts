import { foldTitle } from '../../core/letters/title_accents.ts';
import { GROUP_WORDS, MULTI_LANGUAGE_WORDS, TOPIC_WORDS } from '../words/language_words.ts';
import { REGION_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { isKind, isOfSubtitles, tagsInGroup } from './group_tags.ts';
import { languagesNamed } from './language_names.ts';
import { isIgnoredTag, languageForTag, leadingTitleTag } from './language_tags.ts';
import {
  type ContentLanguageVerdict,
  explicit,
  MULTI_LANGUAGE,
  NO_LANGUAGE,
} from './language_verdict.ts';
import { detectScriptLanguage } from './script_language.ts';

const BETWEEN_WORDS = /[^a-z0-9+]+/;
/** "SÉRIES TURQUES VF" were dubbed. */
const IN_FRENCH = /^vf[fiq2]?$/;
/** "Deutsches Kino", "Películas inglesas" */
const ENDING = /(?<=.{5})(?:e|es|er|en|a|as|os|i|ie|s)$/;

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

  if (words.some((word) => IN_FRENCH.test(word))) return explicit(new Set(['fr']));
  // "FILME RO" is Romanian although Germans say "Filme", too.
  const named = new Set(words.flatMap((word) => [...languagesOfName(word)]));
  const tagged = new Set(tagsInGroup(groupTitle).flatMap(({ languages }) => [...languages]));
  const typical = new Set(
    words
      .filter((_, place) => isOfAll(words, place))
      .flatMap((word) => [...(GROUP_WORDS.get(word) ?? TOPIC_WORDS.get(word) ?? [])]),
  );
  const told = [named, tagged, typical].find(({ size }) => size > 0);
  if (told) return explicit(told);
  if (region) return explicit(region);

  const scriptLanguage = detectScriptLanguage(groupTitle);
  return scriptLanguage === undefined ? NO_LANGUAGE : explicit(new Set([scriptLanguage]));
}

/** Those that a folded word of a group names: "turques", "deutsches". */
export function languagesOfName(word: string): LanguageCodes {
  const named = languagesNamed(word) ?? languagesNamed(word.replace(ENDING, ''));
  return named && !isOfSubtitles(word) ? named : NO_LANGUAGE.languages;
}

/** "AMERICAN MOVIES" are in English, but "AMERICAN PIE" is a name. */
function isOfAll(words: readonly string[], place: number): boolean {
  const next = words[place + 1];
  return words[place] !== 'american' || !next || isKind(next);
}
