import { foldTitle } from '../../core/letters/title_accents.ts';
import {
  groupTitleLanguageVerdict,
  languagesOfName,
} from '../../titles/language/group_language.ts';
import { languageForTag, leadingTitleTag } from '../../titles/language/language_tags.ts';
import { GROUP_WORDS, TOPIC_WORDS } from '../../titles/words/language_words.ts';
import { REGION_TAGS } from '../../titles/words/tags.ts';
import { readableName } from '../catalog/display_names.ts';

/** Other languages are at home in one country. */
const SEVERAL_HOMES = new Map([
  ['en', ['uk', 'gb', 'united kingdom', 'great britain', 'england', 'us', 'usa', 'united states']],
  ['pt', ['pt', 'portugal', 'br', 'brasil', 'brazil', 'bresil']],
]);
/** Here "us" is the source, not a country. */
const MESSAGE_OF_SOURCE =
  /\b(?:about|call|contact|e-?mail|find|follow|join|message|reach|support|visit|with|write(?: to)?) us\b/gi;
const WORDS = /[\p{L}\p{M}\p{N}]+/gu;

/**
 * How far the channels of a group are from a language, by the group's name: the nearest first, and those whose name
 * doesn't tell the language infinitely far. Where a language is at home is nearer than other countries that speak it,
 * and farther are those that have several.
 */
export function languageDistance(groupName: string, language: string): number {
  // The name may be a tag and nothing else.
  const name = `${readableName(groupName).replace(MESSAGE_OF_SOURCE, '')} |`;
  const tag = leadingTitleTag(name)?.toLowerCase() ?? '';
  const words = foldTitle(name).match(WORDS) ?? [];
  const text = ` ${words.join(' ')} `;
  const homes = homesOf(language);
  if (homes.tags.has(tag) || homes.names.some((home) => text.includes(` ${home} `))) {
    // "US| LATINO" is no home for who speaks English.
    const named = words.flatMap((word) => [...(GROUP_WORDS.get(word) ?? languagesOfName(word))]);
    return named.length === 0 || named.includes(language) ? 0 : 2;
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
  const names = SEVERAL_HOMES.get(language);
  if (names) return { tags: new Set(ownTags), names };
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
