import { lowerCase } from './lower_case.ts';
import { plainLetters } from './plain_letters.ts';

/** Fewer letters than titles fold: a language's name keeps those that make it another word. */
const PLAIN_LETTERS = plainLetters({
  a: 'àáâãäåāăą',
  c: 'çćč',
  d: 'ď',
  e: 'èéêëēėę',
  g: 'ğ',
  i: 'ìíîïī',
  l: 'ł',
  n: 'ñń',
  o: 'òóôõöøō',
  r: 'ř',
  s: 'śš',
  ss: 'ß',
  t: 'ť',
  u: 'ùúûüū',
  y: 'ýÿ',
  z: 'žźż',
  "'": 'ʻ’',
});
const BEYOND_ASCII = /[^\0-\x7f]/g;

/** The form in which names of languages and tracks are compared. */
export function foldAccents(text: string | undefined): string {
  return lowerCase((text ?? '').trim()).replace(
    BEYOND_ASCII,
    (letter) => PLAIN_LETTERS.get(letter) ?? letter,
  );
}
