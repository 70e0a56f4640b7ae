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
/** Says of a version that it is only subtitled. Without accents, as all that follows. */
const SUBTITLED_VERSION = wholeWord(
  String.raw`vost(?:fr?|a|en?|es|it)?|vose|omd?u|subbed|sub(?:french|ita|esp)|subtitled|subtitulad[ao]s?|subtitrat`,
  String.raw`sottotitolat[aeio]|legendad[ao]s?|napisy|altyazili|(?:under|onder|unter)t(?:iteld|itelt|ekstet|extad)`,
  String.raw`titlovan[aeio]|feliratos|tekstitetty|(?:ال)?مترجم\p{L}*`,
);
/** Names subtitles, which a dubbed version may have, too. */
const SUBTITLES = wholeWord(
  String.raw`\p{L}*subs?|subeng|subt(?:it\p{L}+)?|sottotit\p{L}+|(?:sous)?titr(?:e|ee)?s?|leg(?:endas?)?`,
  String.raw`(?:under|onder|unter)t(?:itel|ext|ekst)\p{L}*|te(?:ks|x)t(?:et|ad|at|er|it)?|napisami|altyaz\p{L}+`,
  String.raw`titra|titulk\p{L}+|titlovi|pri?j?evod(?:om)?|felirat\p{L}*|υπ[οό]τιτλ\p{L}+|с[уа]б(?:титр\p{L}*|ы)`,
  String.raw`زیرنویس|כתוביות|.*字幕|자막|ซับ.*`,
);
const DUBBED = wholeWord(
  String.raw`vf[fiq2]?|truefrench|dub(?:s|bed|bing|lad[ao]s?|lat|laj\p{L}*)?|doblad[ao]s?|lektor\p{L}*|dabing`,
  String.raw`gesproken|s(?:in(?:h|k)|zink|ynk)ron\p{L}*|مدبلج\p{L}*|дубляж`,
);
const NAMES = new Map([...languageNameToCode].map(([name, code]) => [foldTitle(name), code]));

/** Whether a folded word is how sources tell the language of a film: "hindi", "latino", "multi". */
export function tellsLanguage(word: string): boolean {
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
  if (!tellsLanguage(word)) return undefined;
  const code = NAMES.get(word);
  const foreign = FOREIGN_LANGUAGE_NAMES.get(word) ?? (code ? new Set([code]) : undefined);
  return foreign ?? TITLE_LANGUAGE_MARKERS.get(word) ?? GROUP_WORDS.get(word);
}

/** Whether a folded word tells of subtitles: "subs", "subtitulada", "vostfr". */
export function tellsSubtitles(word: string): boolean {
  return SUBTITLES.test(word) || isSubtitledVersion(word);
}

/** Whether it says that there is nothing else: "subtitulada" and "vostfr", but not "subs". */
export function isSubtitledVersion(word: string): boolean {
  return SUBTITLED_VERSION.test(word);
}

/** Whether a folded word says that a film was dubbed: "vf", "doblada". */
export function tellsDubbing(word: string): boolean {
  return DUBBED.test(word);
}

function wholeWord(...patterns: readonly string[]): RegExp {
  return new RegExp(`^(?:${patterns.join('|')})$`, 'u');
}
