import { foldTitle } from '../../core/letters/title_accents.ts';
import { comparableName, looseName } from './comparable_name.ts';
import { countryIn } from './country_in_brackets.ts';
import { doubtfulEnding, partsOf, tellsOtherTitle, withoutEnding } from './file_words.ts';
import { bracketedYearIn } from './release_year.ts';
import {
  BRACKET_MARK,
  cutLeadingWord,
  markBracketTags,
  stripLeadingNumbering,
} from './title_tags.ts';
import {
  isFileMark,
  isPlausibleReleaseYear,
  isYearToken,
  joinFileMarks,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
} from './title_words.ts';

type CutWords = Pick<TitleReading, 'doubtful' | 'needsYear'>;

const MAX_LEADING_TAGS = 2;
/** "Jaws Sub Ita" */
const MAX_ENDINGS = 2;
/** "1998 - Godzilla", "1998: Godzilla" */
const LEADING_YEAR = /^((?:19|20)\d{2}) ?[^\p{L}\p{N}\s]+ /u;
/** "Jaws-1975", "The 355.2022" */
const JOINED_YEAR = /(?<!\b\d{4})[-._](?=(?:19|20)\d{2}(?!\d))/g;
/**
 * A word that was taken for none of the name, though nobody knows it ("SAS - Red Notice") or names have it, too
 * ("The Good German"). What its source writes beside other names can tell.
 */
export interface DoubtfulWord {
  readonly word: string;
  readonly side: 'before' | 'behind';
}

/** One of the names that a source may mean by what it writes. */
export interface TitleReading {
  /** By `comparableName` and by `looseName`. */
  readonly name: string;
  readonly looseName: string;
  /** When it came out, if that stands beside the name. */
  readonly year?: number;
  /** Whether the title says a year that belongs to the name here. */
  readonly hasYearInName: boolean;
  /** In brackets behind the name: "Ghosts (US)". */
  readonly country?: string;
  readonly doubtful: readonly DoubtfulWord[];
  /** Whether only its year can tell that the name doesn't begin before this one. */
  readonly needsYear: boolean;
}

/**
 * All that a title of a source may be called. Words in capitals before a name are mostly tags, but "IT: Chapter
 * Two" begins with its name, and a year may be a part of it, too.
 */
export function readingsOf(written: string, isOfSeries = false): readonly TitleReading[] {
  const readings: TitleReading[] = [];
  let text = stripFileEnding(written.trim());
  let cutWords: CutWords = { doubtful: [], needsYear: false };
  for (let pass = 0; ; pass++) {
    readings.push(...readingsWithoutTags(text, isOfSeries, cutWords));
    const cut = pass < MAX_LEADING_TAGS ? cutLeadingWord(text) : undefined;
    // "1998 - Godzilla" was read as a film of that year.
    const isDated = isYearToken(cut?.word ?? '') && bracketedYearIn(text) === undefined;
    if (!cut || isDated) return readings;
    text = cut.rest;
    cutWords = {
      doubtful: cut.isKnown
        ? cutWords.doubtful
        : [...cutWords.doubtful, { word: cut.word, side: 'before' }],
      needsYear: cutWords.needsYear || cut.mayBeName,
    };
  }
}

function readingsWithoutTags(
  text: string,
  isOfSeries: boolean,
  cutWords: CutWords,
): TitleReading[] {
  const year = bracketedYearIn(text);
  const country = countryIn(text);
  const words = wordsOf(text);
  const readings: TitleReading[] = [];
  let { doubtful } = cutWords;
  const add = (name: readonly string[], nameYear = year): void => {
    const whole = name.join(' ');
    for (const one of new Set([whole, stripLeadingNumbering(whole)])) {
      const reading = {
        name: comparableName(one),
        looseName: looseName(one),
        year: nameYear,
        hasYearInName: nameYear === undefined && name.some(isYearToken),
        country,
        doubtful,
        needsYear: cutWords.needsYear,
      };
      const isKnown = readings.some(
        (known) => known.name === reading.name && known.year === reading.year,
      );
      if (reading.name !== '' && !isKnown) readings.push(reading);
    }
  };
  const addWithYear = (name: readonly string[]): void => {
    add(name);
    if (year !== undefined) return;
    const last = yearOf(name.at(-1));
    if (last !== undefined && name.length > 1) add(withoutEnding(name.slice(0, -1)), last);
    const [before, first] = LEADING_YEAR.exec(name.join(' ')) ?? [];
    if (before) add(splitWords(name.join(' ').slice(before.length)), yearOf(first));
  };
  add(words);
  let name = withoutEnding(words, isOfSeries);
  addWithYear(name);
  const afterYear = name.findIndex((word, place) => place > 0 && isYear(word, year)) + 1;
  for (let pass = 0; pass < MAX_ENDINGS; pass++) {
    const word = doubtfulEnding(name);
    if (word === undefined) break;
    doubtful = [...doubtful, { word, side: 'behind' }];
    name = withoutEnding(name, isOfSeries, name.length - 1);
    addWithYear(name);
  }
  // "Jaws (1975) Dansk tale", "Jaws 1975 Netflix"
  const behindYear = afterYear > 0 ? name.slice(afterYear) : [];
  if (behindYear.length > 0 && !behindYear.some(tellsOtherTitle)) {
    doubtful = [...doubtful, { word: partsOf(behindYear.join(' ')).join(' '), side: 'behind' }];
    addWithYear(withoutEnding(name.slice(0, afterYear)));
  }
  return readings;
}

/** Whether the year of a title stands here: one in brackets has a mark in its place. */
function isYear(word: string, bracketedYear: number | undefined): boolean {
  return bracketedYear === undefined ? yearOf(word) !== undefined : word === BRACKET_MARK;
}

function yearOf(word = ''): number | undefined {
  const key = releaseTokenKey(word);
  return isYearToken(key) && isPlausibleReleaseYear(Number(key)) ? Number(key) : undefined;
}

function wordsOf(text: string): string[] {
  const spaced = splitDottedTitle(text);
  const plain = joinFileMarks(spaced).replace(JOINED_YEAR, ' ');
  const words = splitWords(markBracketTags(plain));
  if (spaced === text) return words;
  // The dots of a file's name cut its other words to pieces too: "DDP5.1.H.264".
  const firstMark = words.findIndex((word, place) => place > 0 && isFileMark(word));
  if (firstMark < 0) return words;
  let end = firstMark;
  while (isYearToken(foldTitle(words[end] ?? ''))) end++;
  return words.slice(0, end);
}
