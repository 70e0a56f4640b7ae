import { foldTitle } from '../../core/letters/title_accents.ts';
import { languageFromTitleMarkers } from '../language/content_language.ts';
import { languagesNamed, tellsSubtitles } from '../language/language_names.ts';
import { isIgnoredTag, languageForTag, leadingTitleTag } from '../language/language_tags.ts';
import { type ContentLanguageVerdict, explicit } from '../language/language_verdict.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { looseName } from './comparable_name.ts';
import { COUNTRIES } from './country_in_brackets.ts';
import {
  hasOnlyFileWords,
  isBeforeLanguage,
  isLanguageWord,
  isVersionWord,
  withoutEnding,
} from './file_words.ts';
import {
  isFileMark,
  joinFileMarks,
  splitDottedTitle,
  splitWords,
  stripFileEnding,
} from './title_words.ts';

/** A year, brackets and separators end a piece of a title. */
const BETWEEN_PIECES = /\b(?:19|20)\d{2}\b|[()[\]{}|┃/\\•·~:«»]+|\s[-–—]+\s/;
const SIGNS = /[^\p{L}\p{N}]+/u;
const SMALL_LETTER = /\p{Ll}/u;
const NO_LANGUAGES: LanguageCodes = new Set();

interface Place {
  readonly start: number;
  readonly end: number;
}

/**
 * What is spoken in a film or series once its name is known: "Gravity (VF)" and "Gravity 2013 Deutsch HD" tell it
 * better than their category. A clear word and a tag before the name have told it already. Of an episode it may also
 * stand behind the number.
 */
export function languageBesideName(
  written: string,
  name: string,
  known: ContentLanguageVerdict,
  behindNumber = '',
): ContentLanguageVerdict {
  const wanted = looseName(name);
  const tag = leadingTitleTag(written) ?? '';
  const language = looseName(tag) === wanted ? undefined : languageForTag(tag.toLowerCase());
  const isTold = known.signal === 'explicit' && known.languages.has(language ?? '');
  if (isTold || languageFromTitleMarkers(`${written} ${behindNumber}`)) return known;
  const beside = wanted === '' ? NO_LANGUAGES : languagesBeside(written, wanted);
  const languages = beside.size > 0 ? beside : languagesBehind(behindNumber);
  return languages.size > 0 ? explicit(languages) : known;
}

/** An episode may be called "The English Patient", and "Pilot" stand before the language. */
function languagesBehind(text: string): LanguageCodes {
  const spaced = splitDottedTitle(text);
  const pieces = piecesOf(splitWords(joinFileMarks(spaced)));
  const told = spaced === text ? pieces : pieces.map(beforeFileMarks);
  // "SUB ITA" has no name before its ending.
  const spoken = told.filter(([first = '']) => !tellsSubtitles(foldTitle(first)));
  const endings = spoken.map((piece) =>
    isOfFile(piece) ? piece : piece.slice(withoutEnding(piece).length),
  );
  return languagesIn(endings);
}

/** Only pieces that hold nothing else count: "The Italian Job" isn't Italian. */
function languagesBeside(written: string, name: string): LanguageCodes {
  const text = stripFileEnding(written);
  const spaced = splitDottedTitle(text);
  const words = splitWords(joinFileMarks(spaced));
  const place = placeOf(name, words);
  const pieces = piecesOf(words.slice(place?.end ?? 0));
  // Of "IT (2017)", known as "Ça", nothing else is the name.
  if (!place && pieces.every(isOfFile)) return NO_LANGUAGES;
  const before = place ? piecesOf(words.slice(0, place.start)) : pieces.splice(0, 1);
  const behind = spaced === text ? pieces : pieces.map(beforeFileMarks);
  // "IT -" may be anything.
  const clear = before.filter((piece) => piece.some(isLanguageWord));
  return languagesIn([...clear, ...behind]);
}

function languagesIn(pieces: readonly (readonly string[])[]): LanguageCodes {
  const told = pieces.filter(isOfFile).flat();
  return new Set(told.flatMap(partsOf).flatMap((part) => [...languagesOf(part)]));
}

/** Where the name stands, from its first word to what follows it. */
export function placeOf(name: string, words: readonly string[]): Place | undefined {
  for (let length = words.length; length > 0; length--) {
    for (let start = 0; start + length <= words.length; start++) {
      const end = start + length;
      if (looseName(words.slice(start, end).join(' ')) === name) return { start, end };
    }
  }
  return undefined;
}

function piecesOf(words: readonly string[]): (readonly string[])[] {
  const pieces = words.join(' ').split(BETWEEN_PIECES).map(splitWords);
  return pieces
    .map((piece) => piece.filter((_, place) => !isBeforeLanguage(piece, place)))
    .filter((piece) => piece.length > 0);
}

/** Of a file's name the language stands before all else: "FRENCH.1080p.H.264-GROUP". */
function beforeFileMarks(piece: readonly string[]): readonly string[] {
  // "VF" is both.
  const end = piece.findIndex((word) => isFileMark(word) && languagesOf(word).size === 0);
  return end < 0 ? piece : piece.slice(0, end);
}

/** Whether words tell of the file and its sound alone: "Hindi English Subs" tells what is read. */
function isOfFile(words: readonly string[]): boolean {
  return words
    .flatMap(partsOf)
    .every(
      (part) =>
        !tellsSubtitles(foldTitle(part)) &&
        (languagesOf(part).size > 0 || hasOnlyFileWords(part) || isVersionWord(part)),
    );
}

function partsOf(word: string): string[] {
  return word.split(SIGNS).filter(Boolean);
}

function languagesOf(word: string): LanguageCodes {
  const key = foldTitle(word);
  if (isLanguageWord(word)) return languagesNamed(key) ?? tagged(key);
  // "Ghosts (US)" is the one from there, whatever is spoken.
  return SMALL_LETTER.test(word) || COUNTRIES.has(word) ? NO_LANGUAGES : tagged(key);
}

function tagged(key: string): LanguageCodes {
  return (isIgnoredTag(key) ? undefined : LANGUAGE_TAGS.get(key)) ?? NO_LANGUAGES;
}
