import { foldTitle } from '../../core/letters/title_accents.ts';
import { FILM_GROUP_WORDS, SERIES_GROUP_WORDS } from '../words/group_words.ts';
import { COUNTRY_WORDS } from '../words/language_words.ts';
import { FILE_WORDS, RELEASE_TOKENS } from '../words/release_tokens.ts';
import {
  AMBIGUOUS_TAGS,
  CLEAR_TAGS,
  LANGUAGE_TAGS,
  LATER_TAGS,
  NAMESAKE_TAGS,
  REGION_TAGS,
  SMALL_WORD_TAGS,
  TAGS_BEHIND_KINDS,
  TAGS_BY_GROUP_PREFIX,
} from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { tellsSubtitles } from './language_names.ts';
import { groupPrefixTag, isIgnoredTag } from './language_tags.ts';

const BETWEEN_PIECES = /[^\p{L}\p{M}\p{N}\s&+'’.,!?_-]+|\s[-–—]+\s/u;
const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}+]+/u;
const BETWEEN_LETTERS = /[^a-z0-9]+/;
/** A genre, not Finnish, and a part, not Portuguese. */
const NO_TAGS = /\b(?:(?:sci|hi)[\s-]?fi\b|pt\.)/gi;
/** "VOST FR", "VOSE" */
const ORIGINAL_VERSION = /^vos[et]/;
const CAPITALS = /^\p{Lu}+$/u;
const YEAR = /^(?:19|20)\d{2}$/;
const FILMS = beginningWith(FILM_GROUP_WORDS);
const SERIES = beginningWith(SERIES_GROUP_WORDS);

/** A word by which a group tells its language. */
export interface GroupTag {
  /** Lower-case. */
  readonly tag: string;
  readonly languages: LanguageCodes;
}

/**
 * The tags that stand anywhere in the name of a group: "VOD | FR | ACTION", "NETFLIX IT", "FRANCE FILMS". Many are
 * words, too: "CINE DE ORO", "BEAT IT", "The Office (US)". What only the subtitles are in is none.
 */
export function tagsInGroup(groupTitle: string): readonly GroupTag[] {
  // Some playlists have a group for each of their series.
  if (!foldTitle(groupTitle).split(BETWEEN_LETTERS).some(isKnown)) return [];
  const pieces = piecesOf(groupTitle);
  const tags = pieces.flatMap((words, number) =>
    words.flatMap((word, place) => {
      const tag = foldTitle(word);
      const languages = languagesInGroup(tag, groupTitle);
      const before = pieces[number - 1]?.at(-1);
      return languages && isTag(words, place, before) ? [{ tag, languages }] : [];
    }),
  );
  return tags.length > 0 && tellsSpoken(pieces.flat()) ? tags : [];
}

/** The pieces between signs, each in words. */
export function piecesOf(groupTitle: string): readonly (readonly string[])[] {
  return groupTitle
    .replace(NO_TAGS, ' ')
    .split(BETWEEN_PIECES)
    .map((piece) => piece.split(BETWEEN_WORDS).filter(Boolean))
    .filter((words) => words.length > 0);
}

/** Whether a folded word says that a language is only read, or that none was dubbed: "VOST FR". */
export function isOfSubtitles(word: string): boolean {
  return tellsSubtitles(word) || ORIGINAL_VERSION.test(word);
}

/** Whether the tags among these words tell what is spoken. */
export function tellsSpoken(words: readonly string[]): boolean {
  return !words.some((word) => isOfSubtitles(foldTitle(word)));
}

/** What a lower-case tag or the name of a country means in a group. */
export function languagesInGroup(tag: string, groupTitle: string): LanguageCodes | undefined {
  const languages = REGION_TAGS.get(tag) ?? LANGUAGE_TAGS.get(tag) ?? COUNTRY_WORDS.get(tag);
  if (!languages || isIgnoredTag(tag)) return undefined;
  return TAGS_BY_GROUP_PREFIX.get(groupPrefixTag(groupTitle) ?? '')?.get(tag) ?? languages;
}

function isKnown(tag: string): boolean {
  return LANGUAGE_TAGS.has(tag) || REGION_TAGS.has(tag) || COUNTRY_WORDS.has(tag);
}

function isTag(words: readonly string[], place: number, before = ''): boolean {
  const word = words[place]!;
  const tag = foldTitle(word);
  const others = words.filter((other, at) => at !== place && !isOfFile(other));
  if (COUNTRY_WORDS.has(tag)) return others.every(isKind);
  if (!CAPITALS.test(word)) return CLEAR_TAGS.has(tag) && others.length === 0;
  if (CLEAR_TAGS.has(tag)) return true;
  const isLast = place === words.length - 1;
  const isBehindKind = isLast && isKind(words[place - 1] ?? before);
  if (NAMESAKE_TAGS.has(tag)) {
    // "UK MOVIES", but "AU CINÉMA".
    return others.every(isKind) && (isBehindKind || (tag === 'uk' && !isLast));
  }
  // "ET" alone is a film.
  if (isLast && others.length === 0 && before !== '') return tag.length === 2;
  const isWord = AMBIGUOUS_TAGS.has(tag) && !TAGS_BEHIND_KINDS.has(tag);
  return isLast && (SMALL_WORD_TAGS.has(tag) || (isBehindKind && !isWord));
}

/** What a word says that a group holds, in any language. */
export function kindOf(word: string): 'films' | 'series' | undefined {
  const key = foldTitle(word);
  if (FILMS.test(key)) return 'films';
  return SERIES.test(key) ? 'series' : undefined;
}

/** Whether a word tells what a group has, or from whom: "MOVIES", "SÉRIES", "NETFLIX". */
export function isKind(word: string): boolean {
  const key = foldTitle(word).replace('+', '');
  return isIgnoredTag(key) || LATER_TAGS.has(key) || kindOf(word) !== undefined;
}

/** Whether a word tells of the file: "HD", "2019", "dubbed". */
export function isOfFile(word: string): boolean {
  const key = foldTitle(word);
  return RELEASE_TOKENS.has(key) || FILE_WORDS.has(key) || YEAR.test(key);
}

function beginningWith(words: ReadonlySet<string>): RegExp {
  return new RegExp(`^(?:${[...words].join('|')})`);
}
