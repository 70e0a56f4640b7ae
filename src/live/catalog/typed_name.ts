import { liveQueryWords } from './live_search_query.ts';
import {
  isCountry,
  isVersionWord,
  mayBeParted,
  plainName,
  plainText,
  plainWords,
  stationWords,
  writtenName,
} from './plain_channel_name.ts';

const DIGIT = /\d/;

export type Spellings = readonly (readonly string[])[];

/** What was typed to find a channel. */
export interface Typed {
  readonly written: string;
  /** "La Trois" isn't another country's "La 3", but "tele 5" may be "Telecinco". */
  readonly hasWrittenNumber: boolean;
  readonly versions: readonly string[];
  /** It may be half typed. */
  readonly last: string | undefined;
  readonly plain: string;
  /** What is typed without the country that stands before or behind it. */
  readonly besideCountry: readonly { readonly plain: string; readonly country: string }[];
  /** None where nothing else is typed: "it" may also be the beginning of a name. */
  readonly countries: ReadonlySet<string>;
  /** The words as they are typed, and in the one spelling. */
  readonly spellings: Spellings;
  /** The same with two or all of them in one. */
  readonly joined: Spellings;
}

export function readTyped(text: string): Typed {
  const all = liveQueryWords(plainText(text));
  const words = stationWords(all);
  const [first = '', last = ''] = [words[0], words.at(-1)];
  const plain = plainName(words);
  const spellings = [words, plainWords(words)];
  const besideCountry = [
    { country: last, plain: plainName(words.slice(0, -1)) },
    { country: first, plain: plainName(words.slice(1)) },
  ];
  return {
    written: writtenName(text),
    hasWrittenNumber: plain !== words.join(''),
    versions: all.filter(isVersionWord),
    last: all.at(-1),
    plain,
    besideCountry: besideCountry.filter(({ country }) => isCountry(country)),
    countries: new Set(all.length > 1 ? words.filter(isCountry) : []),
    spellings,
    joined: spellings.flatMap((each) => [
      ...each.slice(1).map((word, at) => each.toSpliced(at, 2, each[at]! + word)),
      [each.join('')],
    ]),
  };
}

/** Whether one of these words begins so, or several in one do. */
export function begins(words: readonly string[], typed: string): boolean {
  return words.some((_, start) => {
    let rest = typed;
    for (const word of words.slice(start)) {
      if (word.startsWith(rest)) {
        // "France 24" doesn't begin with "France 2".
        const isCut = DIGIT.test(rest.at(-1) ?? '') && DIGIT.test(word.charAt(rest.length));
        return !isCut && (rest === typed || mayBeParted(typed.slice(0, -rest.length), rest));
      }
      if (!rest.startsWith(word)) return false;
      rest = rest.slice(word.length);
    }
    return false;
  });
}
