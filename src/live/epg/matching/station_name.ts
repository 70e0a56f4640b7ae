import { plainName, plainWords } from '../../catalog/plain_channel_name.ts';
import { isCountryTag } from './channel_home.ts';
import { stripGuideNameTokens } from './picture_words.ts';
import { textsOfGuideChannel, textsOfLiveChannel } from './station_text.ts';

const WORD = /[\p{L}\p{M}\p{N}]+|\+/gu;
/** But "PPV 1 2" isn't "PPV 12". */
const BETWEEN_WORDS = / (?!(?<=\d )\d)/g;
/** How `textsOfLiveChannel` writes "(2)". */
const COUNT = /#\d+/g;
/** Of "PPV Stream 2". */
const STREAM = /\b(?:stream|line|link)[ .-]+(?=\d)/g;
/** "UK:", "BE-FR:", "OSN -" */
const HEAD = /^[^\p{L}]*\p{L}[\p{L} -]*?(?:[:|)\]┃]| - )/u;
/** "(UK)" */
const TAIL = /[([]\p{L}+[)\]]\P{L}*$/u;

export const PLUS = '+';

/** A name as stations are compared. */
export interface StationName {
  /** The one spelling of all: "BBC ONE" and "BBC1" are "bbc1". */
  readonly key: string;
  readonly words: readonly string[];
  /** What stood around the words and may be the country: "uk" of "UK: BBC ONE". */
  readonly tags: readonly string[];
  /** Whether a number was left out, as in "BBC ONE (2)". */
  readonly isCounted: boolean;
}

/** What a channel of a guide is called: its "PPV Stream 2" may also be the "PPV 2" of others. */
export function namesOfGuideChannel(displayName: string): readonly StationName[] {
  const texts = textsOfGuideChannel(displayName);
  const unnamed = texts.map((text) => text.replace(STREAM, ' '));
  return distinct(
    [...new Set([...texts, ...unnamed])].flatMap((text) => [
      ...namesIn(text),
      ...uncountedNames(text),
    ]),
  );
}

/** The same of a live channel, the likeliest first: "BBC ONE (2)" is rather "BBC One" than "BBC One 2". */
export function namesOfLiveChannel(name: string): readonly StationName[] {
  return distinct(
    textsOfLiveChannel(name).flatMap((text) => [
      ...uncountedNames(text.replace(STREAM, '#')),
      ...namesIn(text),
    ]),
  );
}

/** The one spelling of these words. */
export function stationKey(words: readonly string[]): string {
  // "Canal+ Sport" may be "Canal Sport", but "Canal+" isn't "Canal".
  const named = words.filter((word, place) => word !== PLUS || place === words.length - 1);
  const joined = plainWords(named).join(' ').replace(BETWEEN_WORDS, '');
  // "RedZone" ends in a number, too.
  return plainName([joined]).replaceAll('sports', 'sport');
}

function distinct(names: readonly StationName[]): readonly StationName[] {
  const byKey = new Map<string, StationName>();
  for (const name of names) {
    if (name.key !== '' && !byKey.has(name.key)) byKey.set(name.key, name);
  }
  return [...byKey.values()];
}

/** None where nothing is counted. */
function uncountedNames(text: string): readonly StationName[] {
  const uncounted = text.replace(COUNT, ' ');
  return uncounted === text ? [] : namesIn(uncounted, true);
}

/** Some channels have two: "LCP / Public Sénat". */
function namesIn(text: string, isCounted = false): readonly StationName[] {
  const texts = text.includes(' / ') ? [text, ...text.split(' / ')] : [text];
  return texts.flatMap((each) => namesWithTags(each, isCounted));
}

/** With and without the countries around it: unless signs set them apart, they may belong to the name. */
function namesWithTags(text: string, isCounted: boolean): readonly StationName[] {
  const all = wordsIn(text);
  const ends = endsIn(all, countWords(text, TAIL));
  return startsIn(all, countWords(text, HEAD)).flatMap((start) =>
    ends.map((end) => {
      const words = all.slice(start, end);
      const tags = [...all.slice(0, start), ...all.slice(end)];
      return { key: stationKey(words), words, tags, isCounted };
    }),
  );
}

/** Where the name may begin: behind "BE-FR:", behind "EX YU" or before it, and behind "OSN:" or before it. */
function startsIn(words: readonly string[], head: number): readonly number[] {
  const isBehindCountries = (start: number): boolean => words.slice(0, start).every(isCountryTag);
  if (head > 0 && isBehindCountries(head)) return [head];
  const starts = [0, 1, 2].filter(isBehindCountries);
  // One word may be anything: "MOVIES: ACTION".
  const isHead = head > 0 && (starts.length > 1 || words.length - head > 1);
  return isHead ? [...starts, head] : starts;
}

/** Where it may end: before "(UK)", and before "USA" or behind it, as in "5 USA". */
function endsIn(words: readonly string[], tail: number): readonly number[] {
  const { length } = words;
  if (!isCountryTag(words.at(-1) ?? '')) return [length];
  return tail > 0 ? [length - 1] : [length, length - 1];
}

function countWords(text: string, part: RegExp): number {
  return wordsIn(part.exec(text)?.[0] ?? '').length;
}

function wordsIn(text: string): readonly string[] {
  return stripGuideNameTokens(text.match(WORD) ?? []);
}
