import { foldTitle } from '../../../core/letters/title_accents.ts';
import { foldStyledLetters } from '../../catalog/styled_letters.ts';
import { normalizeStationName, stripGuideNameTokens } from './normalize_guide_name.ts';

/** Which of several streams of a channel it is, or its place in a list. */
const SPARE_NUMBERS =
  /[([]\d+[)\]]|#\d+|\b(?:vip|backup|bkp?|alt|feed|opt(?:ion)?|server|source)(?:\.? |-)\d+\b/g;
/** The same, unless a guide has them, too: its "PPV Stream 2" is a channel of its own. */
const STREAM_NUMBERS = /\b(?:stream|line|link)(?:\.? |-)\d+\b/g;
/** They tell how it is sent, as those behind a word for the picture may. */
const PICTURE_NUMBERS = /\b(?:24\/7|480|576|720|1080|2160|5\.1|10 ?bit|\d+ ?fps|h\W?26[45])\b/g;
const PICTURE_WORD = /^(?:[fu]?hd|sd|4k|[hl]q|raw|hevc|\d+[ip])$/;
/** "HD 50" tells of the picture, "HD 2" which channel it is. */
const LOWEST_PICTURE_NUMBER = 25;
const LATER_NUMBER = /^later\d+$/;
const NUMBER = /^\p{N}+$/u;

/** Whether channels that are called alike may be one: "Sport 2" is neither "Sport 3" nor "Sport". */
export function haveSameNumbers(name: string, guideName: string): boolean {
  const [text, guideText] = [withoutSpareNumbers(name), withoutSpareNumbers(guideName)];
  const guideWords = wordsOf(guideText);
  const hasStreams = guideText.search(STREAM_NUMBERS) >= 0;
  // "PPV (2)" may be its "PPV Stream 2".
  const texts = hasStreams ? [text, folded(name)] : [text.replace(STREAM_NUMBERS, ' ')];
  return texts.map(wordsOf).some((words) => {
    return holdsNumbersOf(guideWords, words) && holdsNumbersOf(words, guideWords);
  });
}

/** In small letters. */
export function withoutSpareNumbers(name: string): string {
  return folded(name).replace(SPARE_NUMBERS, ' ');
}

function folded(name: string): string {
  return foldTitle(foldStyledLetters(name));
}

function wordsOf(text: string): readonly string[] {
  return normalizeStationName(text.replace(PICTURE_NUMBERS, ' ')).split(' ');
}

/** Whether the words hold all numbers that surely belong to a name: "UK: 15 - Sport 1" may also be "Sport". */
function holdsNumbersOf(name: readonly string[], words: readonly string[]): boolean {
  // A number before the words that both have is the channel's place in a list.
  const start = name.findIndex(
    (word) => !NUMBER.test(word) && stripGuideNameTokens(word) !== '' && words.includes(word),
  );
  let hasNumber = false;
  return name.every((word, place) => {
    if (LATER_NUMBER.test(word)) return words.includes(word);
    if (!NUMBER.test(word) || place <= Math.max(start, 0)) return true;
    const isOfPicture =
      PICTURE_WORD.test(name[place - 1] ?? '') &&
      (hasNumber || Number(word) >= LOWEST_PICTURE_NUMBER);
    hasNumber = true;
    return isOfPicture || word === '1' || words.includes(word);
  });
}
