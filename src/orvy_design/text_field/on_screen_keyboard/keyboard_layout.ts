import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';

export type KeyboardPage = 'letters' | 'symbols' | 'accents';

/** What a key types, or what else it does. */
export interface KeyboardKey {
  readonly text: string;
  /** In columns; 1 when left out. */
  readonly span?: number;
}

const DIGITS = '1234567890';

const LETTERS: Readonly<Record<OrvyLocale, readonly string[]>> = {
  en: ['qwertyuiop', 'asdfghjkl-', 'zxcvbnm_'],
  fr: ['azertyuiop', 'qsdfghjklm', 'wxcvbn-_'],
};
const SYMBOLS = ['@/:?=&%+*#', '!"\'();,<>[', ']\\^`{|}~$'];
const ACCENTS = ['éèêëàâäîïô', 'öùûüçœæñß€', 'áíóúå«»°’'];

/** What the kind of text needs most, within reach on every page. */
const SHORTCUTS: Readonly<Record<string, readonly KeyboardKey[]>> = {
  url: [wide('http://'), wide('https://'), ...keysOf(':/?=&%')],
  email: ['@', '.com', '.fr', '.net', '.org'].map(wide),
};

export function shortcutsFor(inputMode: string | undefined): readonly KeyboardKey[] {
  return SHORTCUTS[inputMode ?? ''] ?? [];
}

/** The digits and three rows of ten; the last one leaves room for the keys that type nothing. */
export function rowsOf(
  page: KeyboardPage,
  language: OrvyLocale,
): readonly (readonly KeyboardKey[])[] {
  const rows = { letters: LETTERS[language], symbols: SYMBOLS, accents: ACCENTS }[page];
  return [DIGITS, ...rows].map(keysOf);
}

function keysOf(characters: string): readonly KeyboardKey[] {
  return Array.from(characters, (text) => ({ text }));
}

function wide(text: string): KeyboardKey {
  return { text, span: 2 };
}
