import { foldTitle } from '../../core/letters/title_accents.ts';
import { MULTI_LANGUAGE_WORDS } from '../words/language_words.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import {
  isSubtitledVersion,
  languagesNamed,
  tellsDubbing,
  tellsSubtitles,
} from './language_names.ts';

const SIGNS = /[^\p{L}\p{M}\p{N}]+/u;
/** "Logan [L]" is what Brazilians write for "legendado", beside films that are dubbed and don't tell it. */
const SHORT_FOR_SUBTITLED = /[([]L[)\]]/g;
/** "V.O.S.E." */
const INITIALS = /(?<!\p{L})(?:\p{L}\.){2,}\p{L}/gu;
/** "EngSub", "subfrench" */
const JOINED = /^(\p{L}+)subs?$|^sub(\p{L}+)$/u;
/** Indian films have their own language and subtitles, in English or several: "ESubs", "MSubs". */
const BESIDE_OWN_LANGUAGE = /^[em]subs?$/;
/** Tells where its source files a film, not what is heard: "Le iene [IT] SUB ITA", "IT | FILM SUB ITA". */
const TAG_OF_SOURCE = /(?:^|[\p{Ps}\p{So}|])\s*\p{Lu}{2}\s*(?:[\p{Pe}\p{So}|:]|-\s)/gu;
const NONE: LanguageCodes = new Set();

export interface Subtitles {
  /** Empty where nothing tells them: "subbed". */
  readonly languages: LanguageCodes;
  /** It is what a subtitled version is called: "VOSTFR", but not "SUB ITA". */
  readonly isVersion: boolean;
}

/**
 * The subtitles that a text tells of; none where something is heard in their language, too: "VF / VOSTFR", "ITA SUB
 * ITA".
 */
export function subtitlesIn(text: string): Subtitles | undefined {
  const words = wordsOf(text);
  const version = words.findIndex(isSubtitledVersion);
  const place = version < 0 ? words.findIndex(tellsSubtitles) : version;
  if (place < 0 || words.some(tellsSound)) return undefined;
  const isVersion = version >= 0;
  const behind = languagesOf(words[place + 1]);
  if (behind.size === 0) {
    const own = languagesInside(words[place]!);
    return { languages: own.size > 0 ? own : languagesOf(words[place - 1]), isVersion };
  }
  const untagged = wordsOf(text.replace(TAG_OF_SOURCE, ' '));
  const before = untagged.slice(0, untagged.indexOf(words[place]!));
  const heard = new Set(before.flatMap((word) => [...languagesOf(word)]));
  const languages = new Set([...behind].filter((language) => isVersion || !heard.has(language)));
  return languages.size > 0 ? { languages, isVersion } : undefined;
}

/** Whether a text tells that a version was dubbed, or of its subtitles. */
export function tellsVersion(text: string): boolean {
  return wordsOf(text).some((word) => tellsSubtitles(word) || tellsDubbing(word));
}

function wordsOf(text: string): string[] {
  const plain = text
    .replace(SHORT_FOR_SUBTITLED, ' SUBTITLED ')
    .replace(INITIALS, (letters) => letters.replaceAll('.', ''));
  return foldTitle(plain).split(SIGNS).filter(Boolean);
}

function tellsSound(word: string): boolean {
  return tellsDubbing(word) || MULTI_LANGUAGE_WORDS.has(word) || BESIDE_OWN_LANGUAGE.test(word);
}

function languagesInside(word: string): LanguageCodes {
  const [, before, behind] = JOINED.exec(word) ?? [];
  return languagesOf(before ?? behind ?? word);
}

function languagesOf(word = ''): LanguageCodes {
  return languagesNamed(word) ?? LANGUAGE_TAGS.get(word) ?? NONE;
}
