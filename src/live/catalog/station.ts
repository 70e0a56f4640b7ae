import { stripKnownTags } from '../../titles/names/title_tags.ts';
import { countryOf, readableName } from './display_names.ts';
import {
  isVersionWord,
  plainText,
  plainWords,
  stationWords,
  wordsOf,
  writtenName,
} from './plain_channel_name.ts';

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

/** Whether a channel was only renamed: "UK: BBC One HD" is "UK | BBC 1 ᴴᴰ", but not "UK | BBC 1 ᶠᴴᴰ". */
export function isSameChannel(name: string, other: string): boolean {
  const [country, otherCountry] = [countryOf(name), countryOf(other)];
  const isAbroad = country && otherCountry && country !== otherCountry;
  return !isAbroad && versionKey(name) === versionKey(other);
}

function versionKey(name: string): string {
  const { written, plain } = readStation(name, '');
  // "Canal+ Sport" isn't "Canal Sport".
  const pluses = written.replace(/[^+]/g, '');
  return [plain, pluses, ...wordsOf(plainText(name)).filter(isVersionWord).toSorted()].join(' ');
}
