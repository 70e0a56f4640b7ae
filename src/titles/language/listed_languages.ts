import { foldTitle } from '../../core/letters/title_accents.ts';
import { LANGUAGE_NAMES_BESIDE_FILMS } from '../words/language_words.ts';
import { LANGUAGE_TAGS } from '../words/tags.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { isSubtitledVersion, languagesNamed } from './language_names.ts';
import { preferredLanguageOf } from './preferred_language.ts';

const FLAG = /\p{RI}{2}/gu;
/** From a letter of a flag to the one that it stands for. */
const FLAG_LETTERS = 0x1f1e6 - 65;
/** An addon writes the same ones again and again. */
const KNOWN = new Map<string, { readonly language?: string }>();
const NONE: LanguageCodes = new Set();

/** What a flag, a code or a name stands for among others: "Ben" is Bengali only in such a list. */
export function languagesOfEntry(word: string): LanguageCodes {
  if (word.match(FLAG)) return new Set(languagesOfFlags(word));
  const key = foldTitle(word);
  if (isSubtitledVersion(key)) return NONE;
  const code = LANGUAGE_TAGS.get(key) ?? LANGUAGE_NAMES_BESIDE_FILMS.get(key);
  return code ?? languagesNamed(key) ?? NONE;
}

/** Of countries with several the one that most people speak. Many stand by the alphabet, so that English comes first. */
export function languagesOfFlags(text: string): readonly string[] {
  const languages = (text.match(FLAG) ?? []).flatMap((flag) => languageOfFlag(flag) ?? []);
  return languages.toSorted((a, b) => Number(b === 'en') - Number(a === 'en'));
}

function languageOfFlag(flag: string): string | undefined {
  const known = KNOWN.get(flag);
  if (known) return known.language;
  const region = flag.replace(/./gu, (letter) =>
    String.fromCharCode(letter.codePointAt(0)! - FLAG_LETTERS),
  );
  const { language } = new Intl.Locale('und', { region }).maximize();
  const told = language === 'und' ? undefined : preferredLanguageOf(language);
  KNOWN.set(flag, { language: told });
  return told;
}
