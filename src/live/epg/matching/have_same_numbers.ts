import { foldTitle } from '../../../core/letters/title_accents.ts';
import { foldStyledLetters } from '../../catalog/styled_letters.ts';
import { normalizeGuideName, stripGuideNameTokens } from './normalize_guide_name.ts';

/** "Sky Arts +1" shows what "Sky Arts" showed an hour before. */
const LATER = /(?:\+|\bplus) ?(\d+)h?\b/g;
/** They tell of the picture, or which of several streams it is. */
const STREAM_NUMBERS =
  /[([]\d+[)\]]|\b(?:24\/7|480|576|720|1080|2160|\d+ ?fps|h\W?26[45]|backup \d+)\b/g;
const NUMBER = /^(?:later)?\p{N}+$/u;

/** Whether channels that are called alike may be one: "Sport 2" is neither "Sport 3" nor "Sport". */
export function haveSameNumbers(name: string, other: string): boolean {
  const numbers = numbersOf(other);
  return numbersOf(name).some((each) => numbers.includes(each));
}

/** The numbers of a name in each way that others may write it: "15 - Sport 1" is also "Sport 1" and "Sport". */
function numbersOf(name: string): readonly string[] {
  const text = foldTitle(foldStyledLetters(name))
    .replace(STREAM_NUMBERS, ' ')
    .replace(LATER, ' later$1 ');
  const words = stripGuideNameTokens(normalizeGuideName(text)).split(' ');
  const isNumber = (word = ''): boolean => NUMBER.test(word);
  const numbers = words.filter(isNumber);
  const readings = [numbers.join(' ')];
  if (isNumber(words[0])) readings.push(numbers.slice(1).join(' '));
  if (readings.at(-1) === '1') readings.push('');
  return readings;
}
