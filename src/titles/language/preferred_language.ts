import { languageAliasMap } from '../../core/languages/language_names.ts';
import { languageForTag } from './language_tags.ts';

/** Titles tell some languages by other codes than the settings. */
const CODES_OF_TITLES = new Map([
  ['nb', 'no'],
  ['nn', 'no'],
  ['be', 'be_by'],
  ['my', 'my_mm'],
]);

/** The language behind a setting, as titles have it. Only what is no code of a language is a tag: "vf", but not "uk". */
export function preferredLanguageOf(code: string | undefined): string | undefined {
  if (!code) return undefined;
  const language = languageAliasMap.get(code) ?? languageForTag(code) ?? code;
  return CODES_OF_TITLES.get(language) ?? language;
}
