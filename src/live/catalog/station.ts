import { stripKnownTags } from '../../titles/names/title_tags.ts';
import { readableName } from './display_names.ts';
import { plainText, plainWords, stationWords, wordsOf, writtenName } from './plain_channel_name.ts';

/** "SPORT1" has the word "sport". */
const BESIDE_NUMBER = /(?<=\p{L})(?=\d)|(?<=\d)(?=\p{L})/u;

/** What the versions of a channel have in common. */
export interface Station {
  /** The name with its country, as it is written. */
  readonly key: string;
  /** The same without the country. */
  readonly written: string;
  readonly plain: string;
  /** The words as they are written, and in the one spelling. */
  readonly spellings: readonly (readonly string[])[];
  /** All of both. */
  readonly words: ReadonlySet<string>;
  readonly wordsWithCountry: readonly string[];
}

export function readStation(name: string, key: string): Station {
  const readable = readableName(name);
  const untagged = stripKnownTags(readable);
  const words = stationWords(wordsOf(plainText(untagged)));
  const plain = plainWords(words);
  return {
    key,
    written: writtenName(untagged),
    plain: plain.join(''),
    spellings: [words, plain],
    words: new Set([...words, ...plain].flatMap((word) => [word, ...word.split(BESIDE_NUMBER)])),
    wordsWithCountry: stationWords(wordsOf(plainText(readable))),
  };
}

/** Whether a channel was only renamed: "UK: BBC One HD" is "BBC 1 ᶠᴴᴰ", but not "BBC One +1". */
export function isSameStation(name: string, other: string): boolean {
  return stationKey(name) === stationKey(other);
}

function stationKey(name: string): string {
  const { written, plain } = readStation(name, '');
  // "Canal+ Sport" isn't "Canal Sport".
  return plain + written.replace(/[^+]/g, '');
}
