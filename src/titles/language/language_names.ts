import { languageNameToCode } from '../../core/languages/language_names.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  FOREIGN_LANGUAGE_NAMES,
  MULTI_LANGUAGE_WORDS,
  TITLE_LANGUAGE_MARKERS,
} from '../words/language_words.ts';
import { LANGUAGE_ENDINGS, LANGUAGE_WORDS } from '../words/name_words.ts';

/** Shorter names ("Ewe", "Ido") are words of titles, too. */
const MIN_LENGTH = 4;
/** "SweSub", "VietSub", "HunDub" */
const SUBTITLED = /^[a-z]{1,5}(?:subs?|dub)$/;
const NAMES = new Set([...languageNameToCode.keys()].map(foldTitle));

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
