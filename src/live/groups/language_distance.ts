import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  groupTitleLanguageVerdict,
  languagesOfName,
} from '../../titles/language/group_language.ts';
import { languageForTag, leadingTitleTag } from '../../titles/language/language_tags.ts';
import { GROUP_WORDS, TOPIC_WORDS } from '../../titles/words/language_words.ts';
import { REGION_TAGS } from '../../titles/words/tags.ts';
import { languageWords } from '../../titles/words/word_tables.ts';
import { readableName } from '../catalog/display_names.ts';

/** What their countries are called, by region. Other languages are at home in one. */
const SEVERAL_HOMES = new Map([
  [
    'en',
    new Map([
      ['GB', ['uk', 'gb', 'united kingdom', 'great britain', 'england']],
      ['US', ['us', 'usa', 'united states']],
    ]),
  ],
  [
    'pt',
    new Map([
      ['PT', ['pt', 'portugal']],
      ['BR', ['br', 'brasil', 'brazil', 'bresil']],
    ]),
  ],
]);
/** Here "us" is the source, not a country. */
const MESSAGE_OF_SOURCE =
  /\b(?:about|call|contact|e-?mail|find|follow|join|message|reach|support|visit|with|write(?: to)?) us\b/gi;
/** Slovenians call their own so, too. Of a film it means Slovak. */
const ALSO_NAMED = languageWords({ sl: 'slovenske' });
const WORDS = /[\p{L}\p{M}\p{N}]+/gu;
const OTHER_HOME = 0.5;

/**
 * How far the channels of a group are from a language, by the group's name: the nearest first, and those whose name
 * doesn't tell the language infinitely far. Where a language is at home is nearer than other countries that speak it,
 * and farther are those that have several. Of several homes that in the region is the nearest, if one is given.
 */
export function languageDistance(groupName: string, language: string, region?: string): number {
  // The name may be a tag and nothing else.
  const name = `${readableName(groupName).replace(MESSAGE_OF_SOURCE, '')} |`;
  const tag = leadingTitleTag(name)?.toLowerCase() ?? '';
  const words = foldTitle(name).match(WORDS) ?? [];
  const text = ` ${words.join(' ')} `;
  const homes = homesOf(language);
  const isIn = (names: readonly string[]): boolean =>
    names.some((home) => text.includes(` ${home} `));
  if (homes.tags.has(tag) || isIn(homes.names)) {
    // "US| LATINO" is no home for who speaks English.
    const named = words.flatMap((word) => [
      ...(GROUP_WORDS.get(word) ?? languagesOfName(word)),
      ...(ALSO_NAMED.get(word) ?? []),
    ]);
    if (named.length > 0 && !named.includes(language)) return 2;
    const inRegion = SEVERAL_HOMES.get(language)?.get(region ?? '');
    return inRegion && !isIn(inRegion) ? OTHER_HOME : 0;
  }
  // "Kinder" is German, and so is "Allgemein" beside it, which doesn't tell.
  const told = name.replace(WORDS, (word) => (TOPIC_WORDS.has(foldTitle(word)) ? '' : word));
  if (!groupTitleLanguageVerdict(told).languages.has(language)) return Infinity;
  return REGION_TAGS.has(tag) ? 2 : 1;
}

interface Homes {
  readonly tags: ReadonlySet<string>;
  readonly names: readonly string[];
}

let known: { readonly language: string; readonly homes: Homes } | undefined;

function homesOf(language: string): Homes {
  if (known?.language !== language) known = { language, homes: findHomes(language) };
  return known.homes;
}

/** What the home of a language is called in English, French and that language. */
function findHomes(language: string): Homes {
  // "UK" is no tag for Ukrainian, nor "CA" for Catalan.
  const ownTags = [language].filter((tag) => languageForTag(tag) === language);
  const countries = SEVERAL_HOMES.get(language);
  if (countries) return { tags: new Set(ownTags), names: [...countries.values()].flat() };
  const locale = language.replace(/_.*/, '');
  const { region = '' } = new Intl.Locale(locale).maximize();
  const tag = region.toLowerCase();
  // That of Catalan is Spain, which speaks another.
  if (languageForTag(tag) !== language) return { tags: new Set(ownTags), names: [] };
  const called = ['en', 'fr', locale].map((each) =>
    foldTitle(new Intl.DisplayNames([each], { type: 'region' }).of(region) ?? region),
  );
  return { tags: new Set([...ownTags, tag]), names: called };
}
