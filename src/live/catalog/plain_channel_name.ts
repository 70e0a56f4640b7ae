import { plainDigits } from '../../core/letters/plain_digits.ts';
import { plainScript } from '../../core/letters/plain_script.ts';
import { foldTitle, foldTitleAccents } from '../../core/letters/title_accents.ts';
import { languagesInGroup } from '../../titles/language/group_tags.ts';
import { FIRST_NUMBERS, JOINING_WORDS, SEQUEL_NUMBERS } from '../../titles/words/name_words.ts';
import { readableName } from './display_names.ts';

const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/u;
const BETWEEN_WORDS_AND_PLUSES = /[^\p{L}\p{M}\p{N}+]+/u;
/** They tell the versions of a channel apart. */
const VERSION_WORD = /^(?:4k|[fu]?hd|sd|lq|hevc|h26[45]|raw|vip|backup|\d{3,4}[ip])$/;
const DIGIT = /\d/;
/** "⭐️" is "⭐" with an invisible mark, which counts as a letter. */
const STYLE_OF_SIGN = /[\ufe0e\ufe0f\u20e3]/g;
/** SQLite finds "é" by "e", but none of these by its plain letters. */
const WITHOUT_PLAIN_LETTER = /[ßæðøþđħıŀłŋœ]/;
const PLUS = 'plus';
const PLUS_AT_END = /(?<=..)plus$/;

/** How numbers are written, by their digits. One letter is no number: "V" isn't "5". */
const SPELLINGS = new Map(
  [FIRST_NUMBERS, ...SEQUEL_NUMBERS].map((words, place) => {
    const digits = String(place + 1);
    return [digits, [digits, ...[...words].filter(({ length }) => length > 1)]] as const;
  }),
);
const DIGITS = new Map(
  [...SPELLINGS].flatMap(([digits, spellings]) => spellings.map((each) => [each, digits] as const)),
);
/** "rtl2", "rtlzwei", but not "premium". */
const NUMBER_AT_END = new RegExp(
  `^(.*\\D(?=\\d)|\\p{L}{2,}?)(\\d+|${[...DIGITS.keys()].filter((word) => /\D{3}/.test(word)).join('|')})$`,
  'u',
);

/** A name without accents and ornate letters. */
export function plainText(name: string): string {
  return plainSpelling(foldTitle(readableName(name))).replace(STYLE_OF_SIGN, '');
}

/** Small letters beyond Latin as most people type them: "الجزيرة" is "الجزيره", and "٢" is "2". */
export function plainSpelling(text: string): string {
  return plainScript(plainDigits(text));
}

/** Small letters as they are indexed beside a name, and looked for beside what is typed: "łódź" is also "lodz". */
export function indexedSpelling(text: string): string {
  const plain = plainSpelling(text);
  return WITHOUT_PLAIN_LETTER.test(plain) ? foldTitleAccents(plain) : plain;
}

/** The words of a station in one, as they are spelled: "Canal+" isn't "Canal". */
export function writtenName(name: string): string {
  return plainText(name)
    .split(BETWEEN_WORDS_AND_PLUSES)
    .filter((word) => !isVersionWord(word))
    .map((word) => (word === PLUS ? '+' : word))
    .join('');
}

export function wordsOf(text: string): readonly string[] {
  return text.toLowerCase().split(BETWEEN_WORDS).filter(Boolean);
}

/** Whether a word behind a name tells only of a version: "HD". */
export function isVersionWord(word: string): boolean {
  return VERSION_WORD.test(word);
}

/** Whether a word may be the country or language of a channel: "de", "france". */
export function isCountry(word: string): boolean {
  return languagesInGroup(word, '') !== undefined;
}

/** Those that tell which station it is: "Canal Plus HD" is "Canal+". */
export function stationWords(words: readonly string[]): readonly string[] {
  const named = words.filter((word, place) => place === 0 || !isVersionWord(word));
  return named.filter(
    (word, place) =>
      place === 0 ||
      (word !== PLUS && (!JOINING_WORDS.has(word) || named[place + 1] === undefined)),
  );
}

/** The one spelling of all: "BBC ONE" is "bbc 1", and "RTLZWEI" "rtl2". A number that begins a name stays: "Cuatro". */
export function plainWords(words: readonly string[]): readonly string[] {
  return words.map((word, place) => {
    const { before, digits } = numberAtEnd(word, place > 0) ?? { before: word, digits: '' };
    return withoutPlus(before) + digits;
  });
}

/** The same in one. */
export function plainName(words: readonly string[]): string {
  return plainWords(words).join('');
}

/** How else a word may be written that is a number behind others, or ends in one: "rtl2" is "rtl zwei". */
export function numberSpellings(word: string, isBehind: boolean): readonly string[] {
  const { before, digits } = numberAtEnd(word, isBehind) ?? {};
  if (digits === undefined) return [];
  const numbers = SPELLINGS.get(digits) ?? [digits];
  return before ? numbers.flatMap((number) => [before + number, `${before} ${number}`]) : numbers;
}

/** The digits of numbers that begin so: "fo" may become "four". */
export function numbersBegunBy(word: string): readonly string[] {
  return [...DIGITS].filter(([number]) => number.startsWith(word)).map(([, digits]) => digits);
}

/** Whether one word may stand for these two, as "rtlz" for "rtl z". But "ard" isn't "ar d": that is "AR: D…". */
export function mayBeParted(before: string, behind: string): boolean {
  return behind.length > 1 || DIGIT.test(before) || DIGIT.test(behind) || !isCountry(before);
}

/** "canalplus" is "Canal+", too. */
export function withoutPlus(word: string): string {
  return word.replace(PLUS_AT_END, '');
}

function numberAtEnd(
  word: string,
  isBehind: boolean,
): { readonly before: string; readonly digits: string } | undefined {
  const whole = DIGITS.get(word);
  if (whole !== undefined) return isBehind ? { before: '', digits: whole } : undefined;
  const [, before, number] = NUMBER_AT_END.exec(word) ?? [];
  if (before === undefined || number === undefined) return undefined;
  return { before, digits: DIGITS.get(number) ?? number };
}
