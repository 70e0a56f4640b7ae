import { languageTableByCode } from '../../../core/languages/language_names.ts';
import { foldAccents } from '../../../core/letters/fold_accents.ts';
import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';

export interface FoundLanguage {
  readonly code: string;
  /** In the language of the app. */
  readonly name: string;
  /** What it calls itself, where that is another word. */
  readonly nativeName: string | undefined;
}

/** The language with this code, as the app names it. */
export function namedLanguage(code: string, locale: OrvyLocale): FoundLanguage {
  const { name: englishName = code, nativeName = code } = languageTableByCode.get(code) ?? {};
  const translated = displayNames(locale).of(code);
  const known = translated === undefined || translated === code ? englishName : translated;
  const name = known.charAt(0).toLocaleUpperCase(locale) + known.slice(1);
  const isSameWord = foldAccents(name) === foldAccents(nativeName);
  return { code, name, nativeName: isSameWord ? undefined : nativeName };
}

/** The languages that one calls so, with or without accents; those that begin with it come first. */
export function findLanguages(typed: string, locale: OrvyLocale): readonly FoundLanguage[] {
  const wanted = foldAccents(typed);
  const found = [...languageTableByCode.values()].map(({ code, name, nativeName }) => {
    const language = namedLanguage(code, locale);
    const names = [language.name, name, nativeName].map(foldAccents);
    const places = names.map((each) => each.indexOf(wanted)).filter((place) => place >= 0);
    return { language, place: Math.min(...places) };
  });
  return found
    .filter(({ place }) => place < Infinity)
    .toSorted((a, b) => a.place - b.place || a.language.name.localeCompare(b.language.name, locale))
    .map(({ language }) => language);
}

const allDisplayNames = new Map<OrvyLocale, Intl.DisplayNames>();

/** Making them takes longer than asking them for all languages. */
function displayNames(locale: OrvyLocale): Intl.DisplayNames {
  const known = allDisplayNames.get(locale) ?? new Intl.DisplayNames(locale, { type: 'language' });
  allDisplayNames.set(locale, known);
  return known;
}
