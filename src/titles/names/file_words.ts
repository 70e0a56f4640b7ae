import { CAPITAL_FILE_WORDS } from '../words/release_tokens.ts';
import { AMBIGUOUS_TAGS } from '../words/tags.ts';
import { stripLeadingNumbering, stripLeadingTags } from './title_tags.ts';
import {
  isFileMark,
  releaseTokenKey,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
} from './title_words.ts';

const SMALL_LETTER = /\p{Ll}/u;

/** The name alone, without what a source writes behind it of the file: "Film HD", "Film (2019) | EN". */
export function stripFileWords(title: string): string {
  const words = wordsOf(stripLeadingNumbering(stripLeadingTags(title)));
  let end = words.length;
  while (end > 1 && isFileWord(words, end - 1)) end--;
  return words.slice(0, end).join(' ');
}

/** Whether a text names nothing: "1080p", "- FR". */
export function hasOnlyFileWords(text: string): boolean {
  const words = wordsOf(text);
  return words.every((_, place) => isFileWord(words, place));
}

function wordsOf(title: string): string[] {
  const written = stripFileEnding(title);
  const spaced = splitDottedTitle(written);
  const words = splitWords(spaced);
  if (spaced === written) return words;
  // The dots of a file's name cut its other words to pieces too: "DDP5.1.H.264".
  const firstMark = words.findIndex((word, place) => place > 0 && isFileMark(word));
  return firstMark < 0 ? words : words.slice(0, firstMark);
}

function isFileWord(words: readonly string[], place: number): boolean {
  const word = words[place]!;
  if (isFileMark(word)) return true;
  const key = releaseTokenKey(word);
  if (!CAPITAL_FILE_WORDS.has(key) || SMALL_LETTER.test(word)) return false;
  // "DARK WEB" is a name, and so may "Between US" be.
  const before = words.slice(0, place);
  const standsOut = SMALL_LETTER.test(before.join('')) && !AMBIGUOUS_TAGS.has(key);
  return place === 0 || standsOut || isFileWord(words, place - 1);
}
