import { languageNameToCode } from '../../core/languages/language_names.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  FOREIGN_LANGUAGE_NAMES,
  GROUP_WORDS,
  MULTI_LANGUAGE_WORDS,
  TITLE_LANGUAGE_MARKERS,
} from '../words/language_words.ts';
import { LANGUAGE_ENDINGS, LANGUAGE_WORDS } from '../words/name_words.ts';
import type { LanguageCodes } from '../words/word_tables.ts';

/** Shorter names ("Ewe", "Ido") are words of titles, too. */
const MIN_LENGTH = 4;
/** "SweSub", "VietSub", "HunDub" */
const SUBTITLED = /^[a-z]{1,5}(?:subs?|dub)$/;
const SUBTITLES =
  /^(?:\p{L}*subs?|subt\p{L}+|(?:sous)?titres|leg(?:end\p{L}+)?|napisy|omu|altyaz\p{L}+|(?:under|onder|unter)t(?:itel|ext|ekst)\p{L}*|titulk\p{L}+|felirat\p{L}*|titra)$/u;
const NAMES = new Map([...languageNameToCode].map(([name, code]) => [foldTitle(name), code]));

/** Whether a folded word is how sources name the language of a film: "hindi", "latino", "multi". */
export function isLanguageName(word: string): boolean {
  return (
    (word.length >= MIN_LENGTH && NAMES.has(word)) ||
    MULTI_LANGUAGE_WORDS.has(word) ||
    TITLE_LANGUAGE_MARKERS.has(word) ||
    FOREIGN_LANGUAGE_NAMES.has(word) ||
    LANGUAGE_ENDINGS.has(word) ||
    LANGUAGE_WORDS.has(word) ||
    SUBTITLED.test(word)
  );
}

/** The languages that such a word names; none of "dubbed". */
export function languagesNamed(word: string): LanguageCodes | undefined {
  if (!isLanguageName(word)) return undefined;
  const code = NAMES.get(word);
  const foreign = FOREIGN_LANGUAGE_NAMES.get(word) ?? (code ? new Set([code]) : undefined);
  return foreign ?? TITLE_LANGUAGE_MARKERS.get(word) ?? GROUP_WORDS.get(word);
}

/** Whether a folded word says that a language is only read: "subs", "subtitulada". */
export function tellsSubtitles(word: string): boolean {
  return SUBTITLES.test(word);
}
