import { plainDigits } from '../../core/letters/plain_digits.ts';
import { plainScript } from '../../core/letters/plain_script.ts';
import { foldTitle } from '../../core/letters/title_accents.ts';
import { hasOnlyFileWords } from './file_words.ts';
import {
  stripBracketTags,
  stripFormerTags,
  stripKnownTags,
  stripLeadingNumbering,
  stripLeadingTags,
  stripTagsBeforeTags,
} from './title_tags.ts';
import { APOSTROPHES, isReleaseToken, isYearToken, stripFileEnding } from './title_words.ts';

const SEPARATORS = /[^\p{L}\p{N}]+/gu;
const SIGN_IN_WORDS = /[^\s-][-.*'\u2019\u02bc`\u00b4][^\s-]|\b\w \w \w\b/;
const SIGNS = /[-.* '\u2019\u02bc`\u00b4]/g;
/** What is also looked for without them: "spider-man", "s.w.a.t.", "9 1 1", and "auberge" of "l'auberge". */
const WORDS_BESIDE_SIGNS = [
  /\p{L}+(?:-\p{L}+)+/gu,
  // But not the digits of "AAC 5.1".
  /\b(?!\d\.\d(?!\.))[a-z\d](?:[-.*][a-z\d]\b)+/g,
  /\b[a-z\d](?: [a-z\d]\b){2,}/g,
  /['\u2019\u02bc`\u00b4][a-z\d]{2,}/g,
];

/** The words of a title that identify it, in the form that titles are compared and searched in. */
export function normalizeTitle(title: string): string {
  return wordsOfName(stripLeadingTags(title));
}

/**
 * The same of a title that may begin with a name in capitals: "CSI: Miami" is "miami" where sources put tags
 * before their titles, and "csi miami" too.
 */
export function titleReadings(title: string): readonly string[] {
  const whole = wordsOfName(stripKnownTags(title));
  return [...new Set([normalizeTitle(title), whole])].filter(Boolean);
}

/**
 * What earlier versions made of a title. Places and favourites are kept under such names, so this stays as it is
 * however well titles are read.
 */
export function formerName(title: string): string {
  return withoutReleaseWords(wordsIn(bareName(stripFormerTags(title))));
}

/**
 * All that any of them made of it: one took "DUAL 2022" for "2022", another "AR-SUB" for a part of names, and a third
 * "WESTERN - VF" for "VF".
 */
export function formerNames(title: string): readonly string[] {
  const text = bareName(stripFileEnding(stripLeadingTags(title)));
  const year = wordsIn(text).find(isYearToken);
  const isYear = year !== undefined && hasOnlyFileWords(text);
  const others = [title, stripTagsBeforeTags(title)];
  const names = others.map((other) => withoutReleaseWords(wordsIn(bareName(other))));
  return [formerName(title), ...names, ...(isYear ? [year] : [])];
}

function wordsOfName(name: string): string {
  const text = bareName(stripFileEnding(name));
  const words = wordsIn(plainDigits(text));
  // "1917" is a title although it looks like a year; but "DUAL 2022" is "Dual".
  const first = words.find((word) => !isReleaseToken(word)) ?? '';
  return isYearToken(first) && hasOnlyFileWords(text) ? first : withoutReleaseWords(words);
}

function bareName(name: string): string {
  return stripBracketTags(stripLeadingNumbering(name));
}

function wordsIn(text: string): string[] {
  return foldTitle(text).replace(APOSTROPHES, '').split(SEPARATORS).filter(Boolean);
}

function withoutReleaseWords(words: readonly string[]): string {
  const titleWords = words.filter((word) => !isReleaseToken(word) && !isYearToken(word));
  return (titleWords.length > 0 ? titleWords : words).join(' ');
}

/**
 * The normalised title, followed by what else people look for: its letters without marks ("тёмный темный"), and
 * its words without the signs that join or part them ("lauberge auberge", "spider man spiderman", "s w a t swat").
 */
export function buildSearchText(title: string, normalizedTitle = normalizeTitle(title)): string {
  const plainTitle = plainScript(title);
  let text =
    plainTitle === title ? normalizedTitle : `${normalizedTitle} ${normalizeTitle(plainTitle)}`;
  // Most titles have none, and a catalogue has hundreds of thousands.
  if (!SIGN_IN_WORDS.test(title)) return text;
  const written = foldTitle(title);
  for (const words of WORDS_BESIDE_SIGNS) {
    for (const word of written.match(words) ?? []) {
      const plainWord = word.replace(SIGNS, '');
      if (!` ${text}`.includes(` ${plainWord}`)) text += ` ${plainWord}`;
    }
  }
  return text;
}
