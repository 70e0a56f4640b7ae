import { CAPITAL_FILE_WORDS, FILE_WORDS } from '../words/release_tokens.ts';
import { AMBIGUOUS_TAGS } from '../words/tags.ts';
import { stripLeadingNumbering, stripLeadingTags } from './title_tags.ts';
import {
  isReleaseToken,
  isYearToken,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
  stripReleaseGroup,
} from './title_words.ts';

const SEPARATOR = /^[^\p{L}\p{N}]+$/u;
const SMALL_LETTER = /\p{Ll}/u;

/** The name alone, without what a source writes behind it of the file: "Film HD", "Film (2019) | EN". */
export function stripFileWords(title: string): string {
  const written = stripFileEnding(stripLeadingNumbering(stripLeadingTags(title)));
  const spaced = splitDottedTitle(written);
  const words = splitWords(spaced);
  // The dots of a file's name cut its other words to pieces too: "DDP5.1.H.264".
  const firstMark = spaced === written ? -1 : words.findIndex(isMark);
  let end = firstMark > 0 ? firstMark : words.length;
  while (end > 1 && isFileWord(words, end - 1)) end--;
  return words.slice(0, end).join(' ');
}

/** Whether a text names nothing: "1080p", "- FR". */
export function hasOnlyFileWords(text: string): boolean {
  const words = splitWords(text);
  return words.every((_, place) => isFileWord(words, place));
}

function isFileWord(words: readonly string[], place: number): boolean {
  const word = words[place]!;
  if (isMark(word) || isMark(stripReleaseGroup(word))) return true;
  const key = releaseTokenKey(word);
  if (!CAPITAL_FILE_WORDS.has(key) || SMALL_LETTER.test(word)) return false;
  // "DARK WEB" is a name, and so may "Between US" be.
  const before = words.slice(0, place);
  const standsOut = SMALL_LETTER.test(before.join('')) && !AMBIGUOUS_TAGS.has(key);
  return place === 0 || standsOut || isFileWord(words, place - 1);
}

function isMark(word: string): boolean {
  // Some write "ᴴᴰ".
  const key = releaseTokenKey(word.normalize('NFKC'));
  return isReleaseToken(key) || isYearToken(key) || FILE_WORDS.has(key) || SEPARATOR.test(word);
}
