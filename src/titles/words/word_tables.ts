import { foldTitle } from '../../core/letters/title_accents.ts';

/** Languages by their lower-case codes, in the order they were named. */
export type LanguageCodes = ReadonlySet<string>;

export function wordSet(words: string): ReadonlySet<string> {
  return new Set(words.trim().split(/\s+/));
}

/** The words as titles are compared, whatever accents they are written with here. */
export function foldedWords(words: string): ReadonlySet<string> {
  return wordSet(foldTitle(words));
}

/** Turns rows of "codes: words that name them" into a look-up by word. */
export function languageWords(
  rows: Readonly<Record<string, string>>,
): ReadonlyMap<string, LanguageCodes> {
  const table = new Map<string, LanguageCodes>();
  for (const [codes, words] of Object.entries(rows)) {
    const languages = wordSet(codes);
    for (const word of wordSet(words)) table.set(word, languages);
  }
  return table;
}
