import { foldAccents } from '../letters/fold_accents.ts';
import { LANGUAGE_TABLE } from './language_table.ts';

const LANGUAGE_CODE = /^[a-z]{2,3}$/;
/** Undetermined, multiple, no linguistic content, uncoded. */
const NO_LANGUAGE_CODES = new Set(['und', 'mul', 'zxx', 'mis']);

export interface LanguageInfo {
  /** ISO 639-1. */
  readonly code: string;
  readonly name: string;
  readonly nativeName: string;
  /** ISO 639-2. */
  readonly aliases: readonly string[];
}

export const languageTableByCode: ReadonlyMap<string, LanguageInfo> = new Map(
  LANGUAGE_TABLE.map(([code, name, nativeName, ...aliases]) => [
    code,
    { code, name, nativeName, aliases },
  ]),
);

/** Every code of a language, its own included, by which it may be called. */
export const languageAliasMap: ReadonlyMap<string, string> = new Map(
  LANGUAGE_TABLE.flatMap(([code, , , ...aliases]) =>
    [code, ...aliases].map((alias) => [alias, code] as const),
  ),
);

/** English and native names, folded, in the order of the table. */
export const languageNameToCode: ReadonlyMap<string, string> = new Map(
  LANGUAGE_TABLE.flatMap(([code, name, nativeName]) => [
    [foldAccents(name), code] as const,
    [foldAccents(nativeName), code] as const,
  ]),
);

/**
 * The ISO 639-1 code of a language tag such as "fre", "hrv", "pt-BR" or "EN_us"; other codes stay. Subtitles of
 * television name a language for each of their pages: "eng,eng".
 */
export function normalizeLanguageCode(tag: string | undefined): string | undefined {
  const [code = ''] = (tag ?? '').trim().toLowerCase().split(/[-_,]/, 1);
  if (NO_LANGUAGE_CODES.has(code)) return undefined;
  if (languageAliasMap.has(code) || !LANGUAGE_CODE.test(code)) return languageAliasMap.get(code);
  return new Intl.Locale(code).language;
}
