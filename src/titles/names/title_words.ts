import { foldTitle } from '../../core/letters/title_accents.ts';
import { EXTRAS, FILE_WORDS, RELEASE_TOKENS } from '../words/release_tokens.ts';

/** They join the words beside them: "L'Ami" is "lami". */
export const APOSTROPHES = /['\u2019\u02bc`\u00b4]/g;

const FIRST_RELEASE_YEAR = 1900;

const NOT_ALPHANUMERIC = /[^a-z0-9]/g;
const YEAR = /^(?:19|20)\d{2}$/;
const WHITE_SPACE = /\s+/;
const DOTS_AND_UNDERSCORES = /[._]+/;
const FILE_ENDING = /\.(?:mkv|mp4|m4v|avi|mov|wmv|ts)$/i;
const RELEASE_GROUP = /(?<=.)-[^-\s]+$/;
const SEPARATOR = /^[^\p{L}\p{N}]+$/u;
/** What tells of the file in two pieces: "AAC 2.0", "[7.8]", but not "M3GAN 2.0". */
const FILE_MARK_IN_PIECES =
  /\b(?:(?:full|ultra) hd|blu ray|dolby vision|[57]\.1|(?<=(?:aac|ddp?|dts|ac3) ?)2\.0|(?<=[([])\d\.\d(?=[)\]]))\b/gi;

/** The form of a word that is looked up among the release tokens: "WEB-DL" gives "webdl". */
export function releaseTokenKey(word: string): string {
  return foldTitle(word).replace(NOT_ALPHANUMERIC, '');
}

export function isReleaseToken(word: string): boolean {
  return RELEASE_TOKENS.has(word);
}

/** What belongs to a film without being it. */
export function isExtra(word: string): boolean {
  return EXTRAS.has(word);
}

export function isYearToken(word: string): boolean {
  return YEAR.test(word);
}

/** Whether something can have come out in that year; next year's titles are announced early. */
export function isPlausibleReleaseYear(year: number): boolean {
  return year >= FIRST_RELEASE_YEAR && year <= new Date().getFullYear() + 1;
}

export function splitWords(text: string): string[] {
  return text.split(WHITE_SPACE).filter(Boolean);
}

/** Puts spaces into a file-like name ("Movie.Name.2019.x264"); any other title stays as it is. */
export function splitDottedTitle(title: string): string {
  if (WHITE_SPACE.test(title)) return title;
  const parts = title.split(DOTS_AND_UNDERSCORES).filter(Boolean);
  if (parts.length < 2) return title;
  const isRelease = parts
    .map(releaseTokenKey)
    .some((key) => isReleaseToken(key) || isYearToken(key));
  return isRelease ? parts.join(' ') : title;
}

/** "Film Blu Ray 5.1" is "Film HD HD". */
export function joinFileMarks(title: string): string {
  return title.replace(FILE_MARK_IN_PIECES, 'HD');
}

export function stripFileEnding(title: string): string {
  return title.replace(FILE_ENDING, '');
}

/** The last word of a file's name without who made the file: "x264-GROUP" gives "x264". */
export function stripReleaseGroup(word: string): string {
  return word.replace(RELEASE_GROUP, '');
}

/** Whether a word tells of the file, not of the title: "1080p", "x264-GROUP", a year, a separator. */
export function isFileMark(word: string): boolean {
  return [word, stripReleaseGroup(word)].some((part) => {
    // Some write "ᴴᴰ".
    const key = releaseTokenKey(part.normalize('NFKC'));
    return isReleaseToken(key) || isYearToken(key) || FILE_WORDS.has(key) || SEPARATOR.test(part);
  });
}
