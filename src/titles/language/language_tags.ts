import { MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import {
  LATER_TAGS,
  IGNORED_TAGS,
  LANGUAGE_TAGS,
  REGION_TAGS,
  SHORT_PREFIX_TAGS,
} from '../words/tags.ts';

const GROUP_PREFIX = /^[|[\p{So}]([^|\]\p{So}]{1,8})[|\]\p{So}]/u;
const ORNATE_TAG =
  /^(?:[\p{So}\p{Ps}\ufe0f|<«»‹*-]\s*)*([A-Z0-9+&]{2,6})\s*(?:[\p{So}\p{Pe}\ufe0f·•｜|:>«»›~=*]+\s*|[-\u2010-\u2015/]+\s+|\s-)/u;
const BRACKETED_TAG = /^[|[(]([A-Za-z+]{1,12})[|\])]/;
const TWO_PART_TAG = /^([A-Za-z+]{1,12})-([A-Za-z+]{1,8})\s*[-|:]/;
const PLAIN_TAG = /^([A-Za-z+]{1,8})\s*[-|:]/;
const NEXT_IN_CAPITALS = /[^\p{L}\p{N}]*(SCI[\s-]?FI|[A-Z0-9][A-Z0-9+]+)([^\p{L}\p{N}]+)/uy;
/** What ends a tag, but no word of "MS. MARVEL", "BEN-HUR" and "PAN (2015)". */
const BEHIND_TAG = /[^\s.,'’!?&([-]|\s-|-\s/;
/** A genre, not Finnish. */
const SCI_FI = /^(?:sci|hi)[\s-]?fi\b/i;

/**
 * The tag that a title or group starts with, as written: "FR" of "[FR] Film" and of "FR - Film", and also where it
 * stands beside a quality or a platform: "4K-FR - Film", "NF - FR - Film".
 */
export function leadingTitleTag(title: string): string | undefined {
  const text = title.trim();
  if (SCI_FI.test(text)) return undefined;
  const tag = firstTag(text);
  const isOther = tag === undefined || isIgnoredTag(tag) || LATER_TAGS.has(tag.toLowerCase());
  return (isOther ? languageTagBesideOthers(text) : undefined) ?? tag;
}

function languageTagBesideOthers(text: string): string | undefined {
  let language: string | undefined;
  let isBesideOther = false;
  NEXT_IN_CAPITALS.lastIndex = 0;
  for (;;) {
    const [, word = '', signs = ''] = NEXT_IN_CAPITALS.exec(text) ?? [];
    const key = word.toLowerCase().replace(SCI_FI, 'sci');
    const isOther = isIgnoredTag(key) || LATER_TAGS.has(key);
    if (!isOther && !LANGUAGE_TAGS.has(key)) return undefined;
    isBesideOther ||= isOther;
    if (!isOther) language ??= word;
    // "4K PT 109" has no tag but "4K".
    if (language && isBesideOther && BEHIND_TAG.test(signs)) return language;
  }
}

function firstTag(text: string): string | undefined {
  const bracketed = BRACKETED_TAG.exec(text);
  if (bracketed) return bracketed[1];
  const ornate = ornateTag(text);
  if (ornate) return ornate.tag;
  const [, first, second] = TWO_PART_TAG.exec(text) ?? [];
  if (first && second) return LANGUAGE_TAGS.has(second.toLowerCase()) ? second : first;
  return PLAIN_TAG.exec(text)?.[1];
}

/** The bracketed region a group title starts with, lower-cased: "in" of "[IN] Movies". */
export function groupPrefixTag(groupTitle: string | undefined): string | undefined {
  return GROUP_PREFIX.exec(groupTitle?.trim() ?? '')?.[1]
    ?.trim()
    .toLowerCase();
}

/**
 * The tag that a title starts with in other dress than "FR - Film": "┃FR┃ Film", "FR ★ Film", "FR:Film". Only a
 * known one in capitals: "It – Chapter Two" is a name.
 */
export function ornateTag(text: string): { tag: string; prefix: string } | undefined {
  const [prefix, tag] = ORNATE_TAG.exec(text) ?? [];
  return prefix && tag && isKnownPrefixTag(tag) ? { tag, prefix } : undefined;
}

export function isKnownPrefixTag(tag: string): boolean {
  return tag.toLowerCase().split('-').every(isKnownWord);
}

function isKnownWord(word: string): boolean {
  return (
    wasKnownTag(word) ||
    LATER_TAGS.has(word) ||
    REGION_TAGS.has(word) ||
    MULTI_LANGUAGE_WORDS.has(word)
  );
}

/** Whether earlier versions knew it, too. */
export function wasKnownTag(tag: string): boolean {
  const word = tag.toLowerCase();
  return isShortPrefixTag(word) || isIgnoredTag(word) || languageForTag(word) !== undefined;
}

export function isShortPrefixTag(tag: string): boolean {
  return SHORT_PREFIX_TAGS.has(tag);
}

export function isIgnoredTag(tag: string): boolean {
  return IGNORED_TAGS.has(tag.toLowerCase());
}

/** The language of a lower-case tag that names exactly one. */
export function languageForTag(tag: string): string | undefined {
  const [language] = LANGUAGE_TAGS.get(tag) ?? [];
  return language;
}
