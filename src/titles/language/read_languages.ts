import { foldTitle } from '../../core/letters/title_accents.ts';
import { MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { languagesNamed, tellsDubbing, tellsSubtitles } from './language_names.ts';

const SIGNS = /[^\p{L}\p{M}\p{N}]+/u;
/** "EngSub", "subfrench" */
const JOINED = /^(\p{L}+)subs?$|^sub(\p{L}+)$/u;
/** How Indian films tell English subtitles, and several: "Hindi ESubs", "Tamil MSubs". */
const ENGLISH = 'e';
const SEVERAL = /^msubs?$/;
const ANY: LanguageCodes = new Set();

/**
 * The languages that a text says are only read: Italian for "SUB ITA", an empty set for "subbed". None where it tells
 * no subtitles, or something is heard, too: "VF / VOSTFR", "ITA ENG SUB ITA".
 */
export function languagesRead(text: string): LanguageCodes | undefined {
  const words = foldTitle(text).split(SIGNS).filter(Boolean);
  const place = words.findIndex(tellsSubtitles);
  if (place < 0 || words.some(isHeard)) return undefined;
  const behind = languagesOf(words[place + 1]);
  const own = languagesInside(words[place]!);
  if (behind.size === 0 && own.size > 0) return own;
  if (behind.size === 0) return languagesOf(words[place - 1]);
  const heard = new Set(words.slice(0, place).flatMap((other) => [...languagesOf(other)]));
  const read = [...behind].filter((language) => !heard.has(language));
  return read.length > 0 ? new Set(read) : undefined;
}

function isHeard(word: string): boolean {
  return tellsDubbing(word) || MULTI_LANGUAGE_WORDS.has(word) || SEVERAL.test(word);
}

function languagesInside(word: string): LanguageCodes {
  const [, before, behind] = JOINED.exec(word) ?? [];
  const part = before ?? behind;
  if (part === undefined) return languagesOf(word);
  return languagesOf(part === ENGLISH ? 'en' : part);
}

function languagesOf(word = ''): LanguageCodes {
  return languagesNamed(word) ?? LANGUAGE_TAGS.get(word) ?? ANY;
}
