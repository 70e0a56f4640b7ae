import { plainName, plainText, plainWords } from '../../catalog/plain_channel_name.ts';
import { isCountryTag } from './channel_home.ts';
import { stripGuideNameTokens } from './normalize_guide_name.ts';

/** They tell how a channel is sent: "(S)", "Backup 2", "50fps", "HD+". But "HBO (W)" shows all three hours later. */
const OF_STREAM =
  /[([][a-vx-z][)\]]|\b(?:(?:vip|backup|bkp?|alt|feed|opt(?:ion)?|server|source)(?:\.? |-)\d+|multi audio|5\.1|10 ?bit|\d+ ?fps|h\W?26[45])\b|(?<=\bhd)\+(?!\d)/g;
/** Of "ABC (WABC) New York, NY". */
const CALL_SIGN_AND_STATE =
  /[([][kw](?!est)[a-z]{2,3}[)\]] ([^([]+?),? [a-z]{2}(?=(?: hd)?(?: [([]|$))/;
const EX_YU = /\bex\W?yu\b/;
/** Guides may count their channels: "M6 (17)". */
const COUNT = /[([]\d+[)\]]|#\d+/g;
/** Panels also count the streams of each, and tell its place in a list: "15 - BBC ONE". */
const COUNT_OF_PANEL =
  /[([]\d+[)\]]|#\d+|\b(?:stream|line|link)(?:\.? |-)\d+\b|(?=\d)(?<=^\W*|[:|)\]}┃] ?)\d+(?: -|[.)]) /g;
const STREAM = /\b(?:stream|line|link)(?=(?:\.? |-)\d)/g;
/** "Sky Arts +1" shows what "Sky Arts" showed an hour before. */
const LATER = /(?:\+|\bplus) ?(\d+)h?\b/g;
/** Of "Canal+ 1" and "Movistar Plus+ 2", which are no "+1". */
const PLUS_BEFORE_NUMBER = /(?<=\p{L})\+ (?=\d)/gu;
const PLUS_AT_END = /(?<=..)plus$/;
const TAG_BEFORE = /^[^\p{L}\p{N}]*(\p{L}+) ?[:|)\]┃]/u;
/** Of "BE-FR: LA UNE" and "OSN: OSN YAHALA". */
const HEAD = /^[^\p{L}\p{N}]*(\p{L}+)(?:[ -](\p{L}+))? ?[:|)\]┃]/u;
/** "Show Türk" isn't "Show TV". */
const TURKISH = 'turk';
const TAG_BEHIND = /[(|[] ?(\p{L}+)[^\p{L}\p{N}]*$/u;
const BETWEEN_TOKENS = /[^\p{L}\p{M}\p{N}]+/u;
/** But "PPV 1 2" isn't "PPV 12". */
const BETWEEN_WORDS = / (?!(?<=\d )\d)/g;

/** How "+" is among the words of a station. */
export const PLUS = 'plus';

/** A name as stations are compared. */
export interface StationName {
  /** The one spelling of all: "BBC ONE" and "BBC1" are "bbc1". */
  readonly key: string;
  readonly words: readonly string[];
  /** What stood around the words and may be the country: "uk" of "UK: BBC ONE". */
  readonly tags: readonly string[];
  /** Whether nothing around the words may be the country any more. */
  readonly isBare: boolean;
  /** Which of several it is, where that's no part of the name: "2" of "BBC ONE (2)". */
  readonly count?: string;
}

/** What a channel of a guide is called: its "PPV Stream 2" may also be the "PPV 2" of others. */
export function namesOfGuideChannel(displayName: string): readonly StationName[] {
  const text = nameText(displayName);
  const unnamed = text.replace(STREAM, ' ');
  const names = [...namesIn(text), ...uncountedNames(text, COUNT)];
  return distinct(unnamed === text ? names : [...names, ...namesIn(unnamed)]);
}

/** The same of a live channel, the likeliest first: "BBC ONE (2)" is rather "BBC One" than "BBC One 2". */
export function namesOfLiveChannel(name: string): readonly StationName[] {
  const text = nameText(name);
  return distinct([
    ...uncountedNames(text, COUNT_OF_PANEL),
    ...namesIn(text),
    ...namesBehindHead(text),
  ]);
}

/** The one spelling of these words. */
export function stationKey(words: readonly string[]): string {
  const joined = plainWords(withoutInnerPlus(words)).join(' ').replace(BETWEEN_WORDS, '');
  return plainName([joined]).replaceAll('sports', 'sport');
}

function nameText(name: string): string {
  return plainText(name)
    .replace(CALL_SIGN_AND_STATE, '$1')
    .replace(EX_YU, 'exyu')
    .replace(OF_STREAM, ' ');
}

function distinct(names: readonly StationName[]): readonly StationName[] {
  const byKey = new Map<string, StationName>();
  for (const name of names) {
    if (name.key !== '' && !byKey.has(name.key)) byKey.set(name.key, name);
  }
  return byKey.size === names.length ? names : [...byKey.values()];
}

/** None where nothing is counted. */
function uncountedNames(text: string, pattern: RegExp): readonly StationName[] {
  const count = text.match(pattern)?.join('').replace(/\D/g, '');
  return count === undefined ? [] : namesIn(text.replace(pattern, ' '), count);
}

function namesIn(text: string, count?: string): readonly StationName[] {
  const names = namesWithTags(text, count);
  const others = text.split(' / ');
  if (others.length > 1) names.push(...others.flatMap((other) => namesWithTags(other, count)));
  const named = text.replace(PLUS_BEFORE_NUMBER, ` ${PLUS} - `);
  return named === text ? names : [...names, ...namesWithTags(named, count)];
}

/** Other heads than countries are many, and one word behind them may be anything: "MOVIES: ACTION". */
function namesBehindHead(text: string): readonly StationName[] {
  const [head = '', word = '', another] = HEAD.exec(text) ?? [];
  const isCountry = isCountryTag(word);
  if (head === '' || (isCountry && another === undefined)) return [];
  const [name] = namesIn(text.slice(head.length));
  return name && (isCountry || name.words.length > 1) ? [name] : [];
}

/** The words with and without a country at their ends: unless signs set it apart, it may belong to the name, "LA 7". */
function namesWithTags(text: string, count: string | undefined): StationName[] {
  const all = wordsIn(text);
  const isTag = (place: number): boolean => all.length > 1 && isCountryTag(all.at(place)!);
  const lastStart = isTag(0) ? 1 : 0;
  const firstEnd = all.length - (isTag(-1) && all.at(-1) !== TURKISH ? 1 : 0);
  const firstStart = TAG_BEFORE.exec(text)?.[1] === all[0] ? lastStart : 0;
  const lastEnd = TAG_BEHIND.exec(text)?.[1] === all.at(-1) ? firstEnd : all.length;
  const names: StationName[] = [];
  for (let start = firstStart; start <= lastStart; start++) {
    for (let end = lastEnd; end >= firstEnd; end--) {
      const words = all.slice(start, end);
      const tags = [...all.slice(0, start), ...all.slice(end)];
      // Of "DE: BR" nothing else would be left.
      const isBare = words.length === 1 || (start === lastStart && end === firstEnd);
      names.push({ key: stationKey(words), words, tags, isBare, count });
    }
  }
  return names;
}

function wordsIn(text: string): readonly string[] {
  const tokens = text
    .replace(LATER, ' later$1 ')
    .replaceAll('+', ` ${PLUS} `)
    .split(BETWEEN_TOKENS)
    .filter(Boolean);
  return stripGuideNameTokens(tokens).flatMap((word) =>
    PLUS_AT_END.test(word) ? [word.slice(0, -PLUS.length), PLUS] : word,
  );
}

/** "Canal+ Sport" may be "Canal Sport", but "Canal+" isn't "Canal". */
function withoutInnerPlus(words: readonly string[]): readonly string[] {
  if (!words.includes(PLUS)) return words;
  return words.flatMap((word, place) => {
    if (word !== PLUS) return word;
    const next = words[place + 1];
    return next === undefined || isCountryTag(next) ? '+' : [];
  });
}
