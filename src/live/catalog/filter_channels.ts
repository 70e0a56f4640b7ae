import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { isVersionWord, plainText, plainWords, wordsOf } from './plain_channel_name.ts';
import { begins, readTyped, type Spellings } from './typed_name.ts';

/** Other signs are meant as typed: "M+" isn't every word with an M, nor "fr:" the beginning of "FRIENDS". */
const ONLY_WORDS = /^(?:[\p{L}\p{M}\p{N}\s]|[.'’-](?=[\p{L}\p{N}]))+$/u;
const WHITE_SPACE = /\s/g;
const DIGIT_AT_START = /^\d/;
const DIGIT_AT_END = /\d$/;

interface ReadName {
  readonly plain: string;
  readonly words: readonly string[];
  readonly spellings: Spellings;
}

/**
 * Finds channels of a list by their names: those that have the typed letters, then those that a search would find. The
 * names are read once, when a text is first typed.
 */
export function createChannelFilter(
  channels: readonly LiveChannel[],
): (text: string) => readonly LiveChannel[] {
  let known: readonly ReadName[] | undefined;
  return (text) => {
    const letters = plainText(text);
    if (letters === '') return channels;
    const names = (known ??= channels.map(readName));
    const isFound = ONLY_WORDS.test(text) ? hasWords(letters) : hasSigns(letters);
    const found = channels.flatMap((channel, index) => {
      const name = names[index]!;
      return isFound(name) ? [{ channel, place: hasLetters(name, letters) ? 0 : 1 }] : [];
    });
    return found.toSorted((a, b) => a.place - b.place).map(({ channel }) => channel);
  };
}

/** "SPORT 12" has no "sport 1". */
function hasLetters({ plain }: ReadName, letters: string): boolean {
  const [, ...behind] = plain.split(letters);
  return behind.some((rest) => !(DIGIT_AT_END.test(letters) && DIGIT_AT_START.test(rest)));
}

function readName({ name }: LiveChannel): ReadName {
  const plain = plainText(name);
  const words = wordsOf(plain);
  const named = words.filter((word) => !isVersionWord(word));
  return { plain, words, spellings: [named, plainWords(named)] };
}

/** "canal + cinema" is in "CANAL+ CINÉMA(S)". */
function hasSigns(letters: string): (name: ReadName) => boolean {
  const typed = letters.replace(WHITE_SPACE, '');
  return ({ plain }) => plain.replace(WHITE_SPACE, '').includes(typed);
}

/** Whether a name has the letters, or all typed words or their beginnings, however either is spelled. */
function hasWords(letters: string): (name: ReadName) => boolean {
  const { versions, spellings, joined } = readTyped(letters);
  // Most of them are alike.
  const different = new Set([...spellings, ...joined].map((typed) => typed.join(' ')));
  const ways = [...different].map((typed) => typed.split(' '));
  return ({ plain, words, spellings: names }) => {
    const isBegun = (word: string): boolean => names.some((name) => begins(name, word));
    return (
      plain.includes(letters) ||
      (versions.every((version) => words.includes(version)) &&
        ways.some((typed) => typed.every(isBegun)))
    );
  };
}
