import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { languagesInGroup } from '../../titles/language/group_tags.ts';
import { stripKnownTags } from '../../titles/names/title_tags.ts';
import { readableName } from './display_names.ts';
import { liveQueryWords } from './live_search_query.ts';
import {
  isVersionWord,
  mayBeParted,
  plainText,
  plainWords,
  stationWords,
  wordsOf,
} from './plain_channel_name.ts';

const WHITE_SPACE = /\s+/;
const DIGIT = /\d/;
/** "SPORT1" has the word "sport". */
const BESIDE_NUMBER = /(?<=\p{L})(?=\d)|(?<=\d)(?=\p{L})/u;
const PLURAL = /(?<=..)s$/;

/** Whatever differs first decides. */
type Place = readonly (number | string)[];

/**
 * Channels that are called like the text come before those of such a country or group, those in the viewer's language
 * before others, and "France 3" before "France 3 Alsace". The versions of a channel stay together, as their source
 * orders them; headings come last.
 */
export function rankFoundChannels(
  text: string,
  channels: readonly LiveChannel[],
  languageDistanceOf: (channel: LiveChannel) => number,
): readonly LiveChannel[] {
  const typed = readTyped(text);
  const named = channels.map((channel) => ({ channel, name: readName(channel) }));
  const firstNumbers = new Map<string, number>();
  for (const { channel, name } of named) {
    const first = firstNumbers.get(name.station) ?? Infinity;
    firstNumbers.set(name.station, Math.min(first, numberOf(channel)));
  }
  const placeOf = (channel: LiveChannel, name: Name): Place => [
    isHeading(channel) ? 1 : 0,
    ...unlikenessOf(name, typed),
    typed.hasWrittenNumber && name.written !== typed.written ? 1 : 0,
    languageDistanceOf(channel),
    name.written === typed.written ? 0 : 1,
    missingIn(name.words, typed.versions),
    name.plain.length,
    firstNumbers.get(name.station) ?? Infinity,
    name.station,
    numberOf(channel),
    channel.name,
  ];
  return named
    .map(({ channel, name }) => ({ channel, place: placeOf(channel, name) }))
    .toSorted((a, b) => comparePlaces(a.place, b.place))
    .map(({ channel }) => channel);
}

interface Typed {
  readonly written: string;
  /** "La Trois" isn't another country's "La 3", but "tele 5" may be "Telecinco". */
  readonly hasWrittenNumber: boolean;
  readonly versions: readonly string[];
  readonly plain: string;
  /** What is typed without the country that stands before or behind it. */
  readonly besideCountry: readonly { readonly plain: string; readonly country: string }[];
  readonly countries: ReadonlySet<string>;
  /** "it" may also be the beginning of a name. */
  readonly isOneCountry: boolean;
  /** The words, also with two or all of them in one. */
  readonly spellings: readonly (readonly string[])[];
}

function readTyped(text: string): Typed {
  const all = liveQueryWords(plainText(text));
  const words = stationWords(all);
  const [first = '', last = ''] = [words[0], words.at(-1)];
  const plain = plainName(words);
  const besideCountry = [
    { country: last, plain: plainName(words.slice(0, -1)) },
    { country: first, plain: plainName(words.slice(1)) },
  ];
  return {
    written: writtenName(text),
    hasWrittenNumber: plain !== words.join(''),
    versions: all.filter((word) => !words.includes(word) && isVersionWord(word)),
    plain,
    besideCountry: besideCountry.filter(({ country }) => isCountry(country)),
    countries: new Set(words.filter(isCountry)),
    isOneCountry: all.length === 1 && isCountry(first),
    spellings: [words, plainWords(words)].flatMap((each) => [
      each,
      ...each.slice(1).map((word, at) => each.toSpliced(at, 2, each[at]! + word)),
      [each.join('')],
    ]),
  };
}

interface Name {
  readonly written: string;
  /** What all versions of a channel are called, with their country. */
  readonly station: string;
  readonly plain: string;
  /** As they are written, and in the one spelling. */
  readonly spellings: readonly (readonly string[])[];
  /** All of them, with those of its version. */
  readonly words: ReadonlySet<string>;
  readonly groupWords: readonly string[];
}

function readName({ name, groupName }: LiveChannel): Name {
  const readable = readableName(name);
  const untagged = stripKnownTags(readable);
  const all = wordsOf(plainText(untagged));
  const words = stationWords(all);
  const plain = plainWords(words);
  const single = [...words, ...plain].flatMap((word) => [word, ...word.split(BESIDE_NUMBER)]);
  return {
    written: writtenName(untagged),
    station: stationWords(wordsOf(plainText(readable))).join(' '),
    plain: plain.join(''),
    spellings: [words, plain],
    words: new Set([...all, ...single, ...single.map((word) => word.replace(PLURAL, ''))]),
    groupWords: wordsOf(plainText(groupName)),
  };
}

/** The name may be what was typed, or that with its country, or have all the words, or only its group has them. */
function unlikenessOf(name: Name, typed: Typed): Place {
  if (name.plain === typed.plain) return [0, 0, 0];
  const tagged = name.station.split(' ');
  const around = new Set([...name.words, ...tagged, ...name.groupWords]);
  const beside = typed.besideCountry.find(({ plain }) => plain === name.plain);
  if (beside && around.has(beside.country)) return [1, 0, 0];
  const has = (isThere: (word: string) => boolean): boolean =>
    typed.spellings.some((words) => words.every(isThere));
  const isBegun = (word: string): boolean => name.spellings.some((words) => begins(words, word));
  const levels = [
    () =>
      !typed.isOneCountry &&
      has((word) => (typed.countries.has(word) ? around : name.words).has(word)),
    () => has(isBegun),
    () => has((word) => begins(tagged, word)),
    () => true,
  ];
  return [2, missingIn(around, typed.versions), levels.findIndex((isMet) => isMet())];
}

function missingIn(words: ReadonlySet<string>, wanted: readonly string[]): number {
  return wanted.filter((word) => !words.has(word)).length;
}

/** Whether one of these words begins so, or several in one do. */
function begins(words: readonly string[], typed: string): boolean {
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

function plainName(words: readonly string[]): string {
  return plainWords(words).join('');
}

/** As it is written, but for white space and versions: "Canal+" isn't "Canal". */
function writtenName(name: string): string {
  return plainText(name)
    .split(WHITE_SPACE)
    .filter((word) => !isVersionWord(word))
    .map((word) => (word === 'plus' ? '+' : word))
    .join('');
}

function isCountry(word: string): boolean {
  return languagesInGroup(word, '') !== undefined;
}

function numberOf({ channelNumber = Infinity }: LiveChannel): number {
  return channelNumber;
}

function comparePlaces(a: Place, b: Place): number {
  const at = a.findIndex((value, index) => value !== b[index]);
  return at < 0 ? 0 : a[at]! < b[at]! ? -1 : 1;
}
