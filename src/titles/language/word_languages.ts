import { foldTitle } from '../../core/letters/title_accents.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { isSubtitledVersion, languagesNamed } from './language_names.ts';
import { preferredLanguageOf } from './preferred_language.ts';

const FLAG = /\p{RI}{2}/gu;
/** From a letter of a flag to the one that it stands for. */
const FLAG_LETTERS = 0x1f1e6 - 65;
const NONE: LanguageCodes = new Set();

/** Those in which a flag, a code or a name tells that something is heard. */
export function languagesOfWord(word: string): LanguageCodes {
  const [ofFlag] = languagesOfFlags(word);
  if (ofFlag) return new Set([ofFlag]);
  const key = foldTitle(word);
  if (isSubtitledVersion(key)) return NONE;
  return LANGUAGE_TAGS.get(key) ?? languagesNamed(key) ?? NONE;
}

/** Of countries with several the one that most people speak. Many stand by the alphabet, so that English comes first. */
export function languagesOfFlags(text: string): readonly string[] {
  const languages = [...text.matchAll(FLAG)].flatMap(([flag]) => {
    const region = flag.replace(/./gu, (letter) =>
      String.fromCharCode(letter.codePointAt(0)! - FLAG_LETTERS),
    );
    const { language } = new Intl.Locale('und', { region }).maximize();
    return language === 'und' ? [] : (preferredLanguageOf(language) ?? []);
  });
  return languages.toSorted((a, b) => Number(b === 'en') - Number(a === 'en'));
}
