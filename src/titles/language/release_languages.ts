import { foldTitle } from '../../core/letters/title_accents.ts';
import { isFileMark, isYearToken } from '../names/title_words.ts';
import { LANGUAGE_NAMES_BESIDE_FILMS, MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import { CAPITAL_FILE_WORDS } from '../words/release_tokens.ts';
import { CLEAR_TAGS, LANGUAGE_TAGS } from '../words/tags.ts';
import { type LanguageCodes, languageWords, wordSet } from '../words/word_tables.ts';
import { languagesOfName } from './group_language.ts';
import { isSubtitledVersion, tellsDubbing, tellsSubtitles } from './language_names.ts';
import { subtitlesIn } from './subtitles_in.ts';

const WORDS = /[\p{L}\p{N}][\p{L}\p{M}\p{N}]*/gu;
const SMALL_LETTER = /\p{Ll}/u;
const EPISODE = /^(?:s\d{1,3}(?:e\d{1,4})?|\d{1,2}x\d{2,3})$/i;
/** "PLDUB" */
const JOINED_DUB = /dub(?:bed)?$/;
/** Says nothing about the sound, nor do the codes behind it: "[Multiple Subtitle][ENG][POR-BR]". */
const MANY_SUBTITLES = /\bmulti(?:ple)?[\s._-]*sub(?:title)?s?\b(?:[\][\s-]+[A-Z]{2,3}\b)*/giu;
/** They tell of the file, some of them in two words, but not of Portuguese, Croatian or Spanish. */
const FILE_MARKS =
  /\b(?:br[\s._-]*rip|hr[\s._-]*[hp]dtv|dts[\s._-]*es|full[\s._-]*hd|blu[\s._-]*ray|web[\s._-]*dl)\b/giu;
/** "[YTS.LT]" tells where a file comes from, "[Dual.ES]" what is heard. */
const SITE = /\[([\p{L}\d-]+)\.\p{L}{2,4}\]/gu;
/** They stand among languages: "German DL", "Dual Audio (Hindi, English)", "Deutsche Fassung". */
const SOUND_WORDS = wordSet(`
  audio dl ml original language languages version fassung synchro ton edizione wersja versie verze tale tal
`);
/** "Deutsch - Server 2", "[FR] Server 2", "Deutsche Fassung: Server 2" */
const SET_APART =
  /^[^\p{L}\p{N}]*(\p{L}[\p{L}\p{M}]*(?:\s+\p{L}+(?=\s*:))?)(?:\s*[@,:#()\]]|\s+[-–—]\s)/u;
/** What the language is called in which foreign films are read there. */
const READ_IN = languageWords({ de: 'omu omdu', es: 'vose' });
/** "English 5.1" */
const DIGIT = /^\d$/;
const NO_LANGUAGES: LanguageCodes = new Set();

/** What the name of a file or a few words about it tell. */
export interface ReleaseLanguages {
  /** In the order they are named: the first one is heard unless somebody chooses another one. */
  readonly heard: LanguageCodes;
  /** Nothing but its subtitles are in these, if anything names them. */
  readonly read?: LanguageCodes;
  /** It is the name of a file: what is in English mostly doesn't say so there, nor does "MULTi" say in what else. */
  readonly isOfFile: boolean;
}

/**
 * Only what stands behind the name counts, so that "The French Dispatch" isn't French, but
 * "The.French.Dispatch.2021.FRENCH.1080p" is. An episode may be called "The Italian Job", too.
 */
export function languagesOfRelease(text: string): ReleaseLanguages {
  const plain = text
    .replace(SITE, (site, name: string) => (isFileMark(name) || tellsSound(name) ? site : ' '))
    .replace(MANY_SUBTITLES, ' ')
    .replace(FILE_MARKS, ' HD ');
  const words = plain.match(WORDS) ?? [];
  const { told: behind, isOfFile } = behindName(words);
  const told = [...(SET_APART.exec(plain)?.[1]?.match(WORDS) ?? []), ...behind];
  const named = told.flatMap((word) => [...languagesOfWord(word), ...languagesOfCode(word)]);
  const subtitles = subtitlesIn(told.join(' '));
  const read = subtitles?.languages.size ? subtitles.languages : readIn(told);
  const heard = new Set(named.filter((language) => !subtitles || !read.has(language)));
  // A film in English has English subtitles, too.
  const isRead = subtitles && (subtitles.isVersion || !read.has('en'));
  return {
    heard,
    read: isRead && heard.size === 0 ? read : undefined,
    isOfFile,
  };
}

function behindName(words: readonly string[]): { told: readonly string[]; isOfFile: boolean } {
  const number = words.findLastIndex((word) => isYearToken(word) || EPISODE.test(word));
  const mark = words.findIndex((word) => isFileMark(word) && !isYearToken(word));
  const isNumbered = number >= 0 && (mark < 0 || number < mark);
  const between = words.slice(isNumbered ? number + 1 : 0, mark < 0 ? undefined : mark);
  const behind = mark < 0 ? [] : words.slice(mark);
  const isOfFile = number >= 0 && mark >= 0;
  if (isNumbered && isYearToken(words[number]!)) return { told: [...between, ...behind], isOfFile };
  const start = between.findLastIndex((word) => !tellsSound(word)) + 1;
  // "S01E05 The Greek" has nothing technical behind its name.
  const isName = isNumbered && mark < 0 && start > 0;
  return { told: isName ? [] : [...between.slice(start), ...behind], isOfFile };
}

function readIn(words: readonly string[]): LanguageCodes {
  const [languages = NO_LANGUAGES] = words.flatMap((word) => READ_IN.get(foldTitle(word)) ?? []);
  return languages;
}

function tellsSound(word: string): boolean {
  const key = foldTitle(word);
  return (
    languagesOfWord(word).size > 0 ||
    MULTI_LANGUAGE_WORDS.has(key) ||
    SOUND_WORDS.has(key) ||
    DIGIT.test(key) ||
    tellsSubtitles(key) ||
    tellsDubbing(key)
  );
}

function languagesOfWord(word: string): LanguageCodes {
  const key = foldTitle(word);
  if (isSubtitledVersion(key)) return NO_LANGUAGES;
  const tag = key.replace(JOINED_DUB, '');
  const named = LANGUAGE_NAMES_BESIDE_FILMS.get(key) ?? languagesOfName(key);
  if (named.size > 0) return named;
  const isClear = CLEAR_TAGS.has(tag) || CAPITAL_FILE_WORDS.has(tag);
  const isTag = isClear && (key.length > 2 || !SMALL_LETTER.test(word));
  return (isTag ? LANGUAGE_TAGS.get(tag) : undefined) ?? NO_LANGUAGES;
}

/** Names and their episodes have such words, too, but not what stands behind them: "Hin", "FRE", "Lat". */
function languagesOfCode(word: string): LanguageCodes {
  return (word.length === 3 ? LANGUAGE_TAGS.get(foldTitle(word)) : undefined) ?? NO_LANGUAGES;
}
