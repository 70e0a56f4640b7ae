import { IGNORED_TAGS, LANGUAGE_TAGS } from '../words/tags.ts';

const GROUP_PREFIX = /^[|[]([^|\]]{1,8})[|\]]/;
const BRACKETED_TAG = /^[|[(]([A-Za-z+]{1,12})[|\])]/;
const TWO_PART_TAG = /^([A-Za-z+]{1,12})-([A-Za-z+]{1,8})\s*[-|:]/;
const PLAIN_TAG = /^([A-Za-z+]{1,8})\s*[-|:]/;

/** The tag that a title or group starts with, as written: "FR" of "[FR] Film" and of "FR - Film". */
export function leadingTitleTag(title: string): string | undefined {
  const text = title.trim();
  const bracketed = BRACKETED_TAG.exec(text);
  if (bracketed) return bracketed[1];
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

export function isIgnoredTag(tag: string): boolean {
  return IGNORED_TAGS.has(tag.toLowerCase());
}

/** The language of a lower-case tag that names exactly one. */
export function languageForTag(tag: string): string | undefined {
  const [language] = LANGUAGE_TAGS.get(tag) ?? [];
  return language;
}
