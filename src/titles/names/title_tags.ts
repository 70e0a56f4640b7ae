import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  isIgnoredTag,
  isKnownPrefixTag,
  languageForTag,
  ornateTag,
  wasKnownTag,
} from '../language/language_tags.ts';
import { TAGS_LIKE_NAMES } from '../words/name_words.ts';
import { BRACKET_WORDS } from '../words/release_tokens.ts';
import { AMBIGUOUS_TAGS } from '../words/tags.ts';
import { isLanguageWord, isVersionWord, tellsExtraOrPart } from './file_words.ts';
import {
  isExtra,
  isFileMark,
  isReleaseToken,
  isYearToken,
  releaseTokenKey,
  splitWords,
  stripFileEnding,
} from './title_words.ts';

const MAX_LEADING_TAGS = 2;

const BRACKETED_PREFIX = /^\s*[|[]([A-Za-z0-9+&]{1,6})[|\]]\s*(?:[-|:•]\s*)?/;
const DASHED_PREFIX = /^\s*([A-Za-z0-9+&]{1,6}(?:-[A-Za-z0-9+]{1,4})?)\s*[-|:•]\s+/;
/** The same, however long, in any letters, or of several words: "Netflix - Film", "PLUTO TV - Film". */
const MAYBE_TAGGED =
  /^\s*([\p{L}\p{N}&]{1,12}(?:[-+][\p{L}\p{N}]{1,6})?|\p{Lu}[\p{L}\d]*(?: [\p{Lu}\d][\p{L}\d]*){1,2}) ?\+?\s*[-–|:•]\s+/u;
/** In brackets or before a bar stands no part of a name: "[GOLD] Film", "Box Office | Film". */
const SURELY_TAGGED =
  /^[\s\p{Ps}«‹|┃]*([\p{L}\p{N}+&]+(?:[ -][\p{L}\p{N}+&]+){0,2})\s*[\p{Pe}»›|┃]\s*(?:[-–:•]\s+)?/u;
/** One or more before a separator: "NETFLIX | Film", "FR 4K - Film", "CZ/SK: Film", "|FR 4K| Film", "FR 4K ▎ Film". */
const PREFIX_IN_CAPITALS =
  /^[\s|[({\p{So}]*([\p{Lu}\d][\p{Lu}\d+-]*(?:[\s/_()]+[\p{Lu}\d][\p{Lu}\d+-]*)*)[\s)\]}]*(?:[|\]\p{So}]\s*|[-–:•]\s+)/u;
/** "FR-EN", "FR+EN", "HBO Max" */
const TAG_JOINTS = /[- ]|\+(?!$)/;
const BETWEEN_TAGS = /[\s/_()]+/;
/** What no name begins with: "4K Film". */
const LEADING_QUALITY = /^\s*(?:[48]K|[UF]?HD|HEVC|\d{3,4}p)\s+(?=[^\s\-–|:•])/i;
const SMALL_LETTER = /\p{Ll}/u;
const NO_CAPITAL = /[\p{Ll}\p{Lo}]/u;
const LEADING_NUMBERING = /^\s*\d{1,4}\s*[.)]\s+/;
const BRACKET_GROUP = /[([]([^)\]]*)[)\]]/g;
/** What is no name, so that the word before it is: "Max | (2015)", "ROMANCE | FR 4K". But "IT" and "ES" are films. */
const NO_NAME =
  /^(?:[([]?\s*(?:(?:19|20)\d{2}(?=\s*[)\]])|[48]K|[UF]?HD|SD|VF[FQI]?|VO|VOSTFR|FR|FRENCH|ENG?|DE|GER|ITA|ESP|PT|BR|NL|PL|TR|AR|RU)(?:[\s)\]|-]+|$))*$/i;
const NOTHING = /^$/;
const BRACKET_SEPARATORS = /[\s/+_.,;-]+/;
/** Stands where a title had tags in brackets. */
export const BRACKET_MARK = '¦';
const TWO_CAPITALS = /^[A-Z]{2}$/;
const TAG_SEPARATORS = /[^\p{L}\p{N}+]+/u;
const DIGIT = /\d/;

/** Finds the tag that a title begins with, and all up to the name. */
type FindPrefix = (text: string) => string | undefined;

/** Cuts up to two tags off the start: "[VIP] FR - Film" gives "Film". */
export function stripLeadingTags(title: string): string {
  return stripPrefixes(title, anyPrefix);
}

/** The same, but a word in capitals that nobody knows belongs to the name: "HOT - Film". */
export function stripKnownTags(title: string): string {
  return stripPrefixes(title, knownPrefix);
}

/** Of all tags only this begins names, too, in capitals and before a colon: "IT: Welcome to Derry". */
export const TAG_LIKE_A_NAME = 'IT';

/**
 * The same for those who know more: a word in capitals before a colon, "TRON: Ares", is only cut if it's surely a tag or
 * they call it one.
 */
export function stripTagsOfSource(title: string, isTag: (word: string) => boolean): string {
  return stripPrefixes(title, (text) => {
    const [prefix = '', word = ''] = DASHED_PREFIX.exec(text) ?? [];
    const isSure = isTagOfSource(word) && word !== TAG_LIKE_A_NAME;
    if (!prefix.includes(':') || SMALL_LETTER.test(word) || isSure) return anyPrefix(text);
    return isTag(word) ? prefix : undefined;
  });
}

/** As a version did that took "VF" of "WESTERN - VF" for a name. */
export function stripTagsBeforeTags(title: string): string {
  return stripPrefixes(title, anyPrefix, NOTHING);
}

/** As earlier versions did: see `formerName`. */
export function stripFormerTags(title: string): string {
  return stripPrefixes(
    title,
    (text) => {
      const bracketed = BRACKETED_PREFIX.exec(text);
      if (bracketed && wasKnownTag(bracketed[1]!)) return bracketed[0];
      const dashed = DASHED_PREFIX.exec(text);
      const isTag = dashed && (wasKnownTag(dashed[1]!) || !SMALL_LETTER.test(dashed[1]!));
      return isTag ? dashed[0] : undefined;
    },
    NOTHING,
  );
}

function stripPrefixes(title: string, findPrefix: FindPrefix, noName = NO_NAME): string {
  let text = title.trim();
  for (let pass = 0; pass < MAX_LEADING_TAGS; pass++) {
    const prefix = findPrefix(text);
    const rest = prefix === undefined ? '' : text.slice(prefix.length).trim();
    if (noName.test(rest)) return text;
    text = rest;
  }
  return text;
}

function anyPrefix(text: string): string | undefined {
  return knownPrefix(text) ?? unknownPrefix(text);
}

function knownPrefix(text: string): string | undefined {
  const bracketed = BRACKETED_PREFIX.exec(text);
  if (bracketed && isKnownPrefixTag(bracketed[1]!)) return bracketed[0];
  const ornate = ornateTag(text);
  if (ornate) return ornate.prefix;
  const [prefix, tag] = DASHED_PREFIX.exec(text) ?? [];
  if (tag && isKnownPrefixTag(tag)) {
    // "It - Chapter Two" is a name.
    const isWord = SMALL_LETTER.test(tag) && AMBIGUOUS_TAGS.has(tag.toLowerCase());
    if (!isWord) return prefix;
  }
  return prefixInCapitals(text) ?? LEADING_QUALITY.exec(text)?.[0];
}

/** Names may begin with words that are tags, too, but not beside one that is no other word. */
function prefixInCapitals(text: string): string | undefined {
  const [prefix, tags] = PREFIX_IN_CAPITALS.exec(text) ?? [];
  if (!tags) return undefined;
  const words = tags.split(BETWEEN_TAGS);
  const hasClearTag = words.some((word) => !AMBIGUOUS_TAGS.has(word.toLowerCase()));
  return hasClearTag && words.every(isTagOfSource) ? prefix : undefined;
}

/** An unknown word in capitals is some provider's tag; but "Hot - Film" and "ALIEN - ROMULUS" may be names. */
function unknownPrefix(text: string): string | undefined {
  const [prefix = '', tag = ''] = DASHED_PREFIX.exec(text) ?? [];
  const isTag = tag !== '' && !SMALL_LETTER.test(tag) && !isInCapitals(text.slice(prefix.length));
  return isTag ? prefix : undefined;
}

/** Whether a name has no small letters, whatever is written behind it of the file. */
function isInCapitals(name: string): boolean {
  const words = splitWords(stripBracketTags(stripFileEnding(name)));
  return words.every((word) => !NO_CAPITAL.test(word) || isFileMark(word) || isLanguageWord(word));
}

export interface LeadingWord {
  readonly word: string;
  readonly rest: string;
  /** Whether it is surely a tag, not the beginning of the name. */
  readonly isKnown: boolean;
  /** Whether names begin so, too: "It - Chapter Two", "Max - Payne", "POKEMON: HEROES". */
  readonly mayBeName: boolean;
}

/** What a title begins with if that may be a tag, and the title without it. */
export function cutLeadingWord(text: string): LeadingWord | undefined {
  const known = knownPrefix(text);
  const sure = known === undefined ? SURELY_TAGGED.exec(text) : null;
  const [prefix = known ?? '', word = ''] = sure ?? MAYBE_TAGGED.exec(text) ?? [];
  const rest = text.slice((known ?? prefix).length).trim();
  if (prefix === '' || rest === '') return undefined;
  const key = word.toLowerCase();
  const isKnown = known !== undefined || isTagOfSource(word);
  const mayBeWord = !sure && SMALL_LETTER.test(word);
  if (!isKnown && (mayBeWord || tellsExtraOrPart(word))) return undefined;
  const isWord = AMBIGUOUS_TAGS.has(key) || TAGS_LIKE_NAMES.has(key);
  const isLong = !isKnown && !sure && !DASHED_PREFIX.test(text);
  return { word, rest, isKnown, mayBeName: isLong || (isWord && mayBeWord) };
}

/** The word that may be a tag or a name: "VIX" of "EN - VIX - Jaws", "Max" of "Max | ITA". */
export function doubtfulLeadingWord(title: string): LeadingWord | undefined {
  let cut = cutLeadingWord(title.trim());
  if (isSurelyTag(cut)) cut = cutLeadingWord(cut.rest);
  return isSurelyTag(cut) ? undefined : cut;
}

function isSurelyTag(cut: LeadingWord | undefined): cut is LeadingWord {
  return cut !== undefined && cut.isKnown && !cut.mayBeName;
}

/** Whether a text names nothing: "VIP UK: ". */
export function hasOnlyTags(text: string): boolean {
  return text.split(TAG_SEPARATORS).every((word) => word === '' || isKnownPrefixTag(word));
}

function isTagOfSource(tag: string): boolean {
  const words = foldTitle(tag).split(TAG_JOINTS);
  return words.every(
    (word) =>
      // "D+" is one, and so is "APPLE" of "APPLE+".
      [word, word.replace('+', '')].some(isKnownPrefixTag) ||
      isLanguageWord(word) ||
      BRACKET_WORDS.has(word),
  );
}

/** Whether what stands behind a name is surely a tag or tells the language: "cam", "german dl", "dansk tale". */
export function isTagOrLanguage(text: string): boolean {
  return isTagOfSource(text) || splitWords(text).some(isLanguageWord);
}

/** Cuts the number of a numbered list: "12. The Movie" gives "The Movie". */
export function stripLeadingNumbering(text: string): string {
  return text.replace(LEADING_NUMBERING, '');
}

/** Drops the bracket groups that hold nothing but tags, such as "(2019)" or "[FR 1080p]". */
export function stripBracketTags(text: string): string {
  return replaceBracketTags(text, ' ', (words) => words.every(isTagWord));
}

/**
 * Puts a mark in the place of each, also of "(Director's Cut)" and "(Norsk tale)": what follows it is no part of the
 * name.
 */
export function markBracketTags(text: string): string {
  return replaceBracketTags(text, ` ${BRACKET_MARK} `, (words) => {
    if (words.some((word) => isExtra(releaseTokenKey(word)))) return false;
    const isNumbered = words.some((word) => DIGIT.test(word));
    return (
      (words.some(isLanguageWord) && !isNumbered) ||
      words.every((word) => isTagWord(word) || isLanguageWord(word) || isVersionWord(word))
    );
  });
}

function replaceBracketTags(
  text: string,
  replacement: string,
  isTag: (words: readonly string[]) => boolean,
): string {
  return text.replace(BRACKET_GROUP, (group, inner: string) => {
    if (inner.trim() === '') return replacement;
    const words = inner.split(BRACKET_SEPARATORS).filter(Boolean);
    return words.length > 0 && isTag(words) ? replacement : group;
  });
}

export function isTagWord(word: string): boolean {
  if (TWO_CAPITALS.test(word)) return true;
  const plain = foldTitle(word);
  return (
    isReleaseToken(plain) ||
    isYearToken(plain) ||
    isIgnoredTag(plain) ||
    languageForTag(plain) !== undefined ||
    BRACKET_WORDS.has(plain)
  );
}
