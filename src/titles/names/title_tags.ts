import { foldTitle } from '../../core/letters/title_accents.ts';
import { isIgnoredTag, languageForTag } from '../language/language_tags.ts';
import { BRACKET_WORDS } from '../words/release_tokens.ts';
import { SHORT_PREFIX_TAGS } from '../words/tags.ts';
import { isReleaseToken, isYearToken } from './title_words.ts';

const MAX_LEADING_TAGS = 2;

const BRACKETED_PREFIX = /^\s*[|[]([A-Za-z0-9+&]{1,6})[|\]]\s*(?:[-|:•]\s*)?/;
const DASHED_PREFIX = /^\s*([A-Za-z0-9+&]{1,6}(?:-[A-Za-z0-9+]{1,4})?)\s*[-|:•]\s+/;
const SMALL_LETTER = /[a-z]/;
const LEADING_NUMBERING = /^\s*\d{1,4}\s*[.)]\s+/;
const BRACKET_GROUP = /[([]([^)\]]*)[)\]]/g;
const BRACKET_SEPARATORS = /[\s/+_.,;-]+/;
const TWO_CAPITALS = /^[A-Z]{2}$/;

/** Cuts up to two tags off the start: "[VIP] FR - Film" gives "Film". */
export function stripLeadingTags(title: string): string {
  let text = title.trim();
  for (let pass = 0; pass < MAX_LEADING_TAGS; pass++) {
    const prefix = leadingPrefix(text);
    const rest = prefix === undefined ? '' : text.slice(prefix.length).trim();
    if (rest === '') return text;
    text = rest;
  }
  return text;
}

function leadingPrefix(text: string): string | undefined {
  const bracketed = BRACKETED_PREFIX.exec(text);
  if (bracketed && isKnownPrefixTag(bracketed[1]!)) return bracketed[0];
  const dashed = DASHED_PREFIX.exec(text);
  // An unknown word in capitals is some provider's tag; "Hot - Film" may be a title.
  if (dashed && (isKnownPrefixTag(dashed[1]!) || !SMALL_LETTER.test(dashed[1]!))) return dashed[0];
  return undefined;
}

export function isKnownPrefixTag(tag: string): boolean {
  const lowerCaseTag = tag.toLowerCase();
  return (
    isShortPrefixTag(lowerCaseTag) ||
    isIgnoredTag(lowerCaseTag) ||
    languageForTag(lowerCaseTag) !== undefined
  );
}

export function isShortPrefixTag(tag: string): boolean {
  return SHORT_PREFIX_TAGS.has(tag);
}

/** Cuts the number of a numbered list: "12. The Movie" gives "The Movie". */
export function stripLeadingNumbering(text: string): string {
  return text.replace(LEADING_NUMBERING, '');
}

/** Drops the bracket groups that hold nothing but tags, such as "(2019)" or "[FR 1080p]". */
export function stripBracketTags(text: string): string {
  return text.replace(BRACKET_GROUP, (group, inner: string) => {
    if (inner.trim() === '') return ' ';
    const words = inner.split(BRACKET_SEPARATORS).filter(Boolean);
    return words.length > 0 && words.every(isTagWord) ? ' ' : group;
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
