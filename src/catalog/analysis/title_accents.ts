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
const BEYOND_ASCII = /[^\0-\x7f]/g;

/** Replaces accented small letters by ASCII; callers lower-case the text first. */
export function foldTitleAccents(text: string): string {
  return text.replace(BEYOND_ASCII, (letter) => PLAIN_LETTERS.get(letter) ?? letter);
}
