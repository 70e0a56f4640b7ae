import { lowerCase } from './lower_case.ts';
import { plainLetters } from './plain_letters.ts';

/** Accented small letters by the plain text that replaces them in titles. */
const LETTERS = {
  a: 'àáâãäåāăą',
  ae: 'æ',
  c: 'çćĉċč',
  d: 'ďđð',
  e: 'èéêëēĕėęě',
  g: 'ĝğġģ',
  h: 'ĥħ',
  i: 'ìíîïĩīĭįı',
  j: 'ĵ',
  k: 'ķ',
  l: 'ĺļľŀł',
  n: 'ñńņňŋ',
  o: 'òóôõöøōŏő',
  oe: 'œ',
  r: 'ŕŗř',
  s: 'śŝşšș',
  ss: 'ß',
  t: 'ţťŧț',
  th: 'þ',
  u: 'ùúûüũūŭůűų',
  w: 'ŵ',
  y: 'ýÿŷ',
  z: 'źżž',
};

const PLAIN_LETTERS = plainLetters(LETTERS);
const ACCENTED = new RegExp(`[${[...PLAIN_LETTERS.keys()].join('')}]`, 'g');
const ASCII_ONLY = /^[\0-\x7f]*$/;

/** Lower-cased and without accents: the form in which the words of titles are looked up. */
export function foldTitle(text: string): string {
  // Most titles need no more, and a catalogue has hundreds of thousands.
  if (ASCII_ONLY.test(text)) return text.toLowerCase();
  return foldTitleAccents(lowerCase(text));
}

/** Replaces accented small letters by ASCII; callers lower-case the text first. */
export function foldTitleAccents(text: string): string {
  return text.replace(ACCENTED, (letter) => PLAIN_LETTERS.get(letter) ?? letter);
}
