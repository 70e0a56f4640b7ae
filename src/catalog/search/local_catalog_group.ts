import { foldTitle } from '../../core/letters/title_accents.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import {
  isSubtitledVersion,
  languagesNamed,
  tellsSubtitles,
} from '../../titles/language/language_names.ts';
import { languageForTag } from '../../titles/language/language_tags.ts';
import { cleanCatalogTitle } from '../../titles/names/clean_catalog_title.ts';
import { comparableName, withArticleFirst } from '../../titles/names/comparable_name.ts';
import { countryOfSeries } from '../../titles/names/country_in_brackets.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { doubtfulLeadingWord } from '../../titles/names/title_tags.ts';
import type { HabitOf } from '../search_index/source_habits.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import { shownNameOf } from './shown_name.ts';

/** Those of a few searches: with each letter that somebody types most names come back. */
const MAX_KEPT_NAMES = 5_000;
/** "Omu", but neither "OmU" nor "omu". */
const LIKE_A_NAME = /^\p{Lu}\p{Ll}+$/u;

/** All that the user's sources have of one film or series. */
export class LocalCatalogGroup {
  constructor(
    readonly entries: readonly SearchIndexEntry[],
    /** What tells it from another series of its name. */
    private readonly country?: string,
  ) {}

  get languageCodes(): ReadonlySet<string> {
    return new Set(this.entries.flatMap(({ languageCodes }) => [...languageCodes]));
  }

  get isMultiLanguage(): boolean {
    return this.entries.some(({ languageMulti }) => languageMulti);
  }

  /** In the film database, when one of the sources knows it. */
  get tmdbId(): string | undefined {
    return this.entries.map(tmdbIdOf).find((id) => id !== undefined);
  }

  get releaseYear(): number | undefined {
    return this.entries.find((entry) => entry.releaseYear !== undefined)?.releaseYear;
  }

  /** "Ghosts (US)" and "Ghosts (UK)" are two series where nothing else tells which one is meant. */
  byCountry(): readonly LocalCatalogGroup[] {
    const countryOf = ({ mediaKind, title }: SearchIndexEntry): string | undefined =>
      mediaKind === 'series' ? countryOfSeries(title) : undefined;
    const countries = new Set(this.entries.flatMap((entry) => countryOf(entry) ?? []));
    if (this.tmdbId !== undefined || countries.size < 2) return [this];
    const [first] = countries;
    return [...countries].map((country) => {
      const entries = this.entries.filter((entry) => (countryOf(entry) ?? first) === country);
      return new LocalCatalogGroup(entries, country);
    });
  }

  /** The entry to open: in the preferred language, else one that tells its language, else the first. */
  pickEntry(preferredLanguage?: string): SearchIndexEntry {
    const isPreferred = ({ languageMulti, languageCodes }: SearchIndexEntry): boolean =>
      Boolean(preferredLanguage) && (languageMulti || languageCodes.has(preferredLanguage!));
    return (
      this.entries.find(isPreferred) ??
      this.entries.find(({ languageSignal }) => languageSignal === 'explicit') ??
      this.entries[0]!
    );
  }

  toListItem(picked: SearchIndexEntry, habitOf: HabitOf): TmdbListItem {
    const { tmdbId, country } = this;
    const mediaType = mediaTypeOf(picked);
    const written = shownNameOf(picked, habitOf);
    // Its page has other versions, too.
    const title = tmdbId === undefined ? written : withoutVersion(written);
    return {
      key: tmdbId === undefined ? `local:${picked.id}` : `${mediaType}:${tmdbId}`,
      title: country === undefined ? title : `${title} (${country.toUpperCase()})`,
      overview: '',
      provider: tmdbId === undefined ? 'local' : 'tmdb',
      mediaType,
      posterUrl: this.entries.find(({ posterUrl }) => posterUrl !== undefined)?.posterUrl,
      year: this.releaseYear?.toString(),
      genreIds: [],
    };
  }
}

type NameOf = (entry: SearchIndexEntry) => string;

/** Films and series by what tells them apart, in the order of their first entries. */
export function groupLocalEntries(
  entries: readonly SearchIndexEntry[],
  nameOf: NameOf = nameOfEntry,
): Map<string, LocalCatalogGroup> {
  const titleKeyOf = (entry: SearchIndexEntry): string =>
    titleGroupKey(mediaTypeOf(entry), nameOf(entry), entry.releaseYear);
  // Some sources give a title its number, others only its name.
  const numbers = new Map<string, string>();
  for (const entry of entries) {
    const mediaKey = mediaKeyOf(entry);
    if (mediaKey !== undefined) numbers.set(titleKeyOf(entry), mediaKey);
  }
  const groups = new Map<string, SearchIndexEntry[]>();
  for (const entry of entries) {
    const titleKey = mediaKeyOf(entry) ?? titleKeyOf(entry);
    const key = numbers.get(titleKey) ?? titleKey;
    const group = groups.get(key);
    if (group) group.push(entry);
    else groups.set(key, [entry]);
  }
  return new Map([...groups].map(([key, members]) => [key, new LocalCatalogGroup(members)]));
}

/** Normalised, but for its article: "Lion King, The (1994)" is "the lion king". */
export function nameOfEntry({ title, normalizedTitle }: SearchIndexEntry): string {
  if (!title.includes(',')) return normalizedTitle;
  const name = cleanCatalogTitle(title);
  const usualName = withArticleFirst(name);
  return usualName === name ? normalizedTitle : normalizeTitle(usualName);
}

/** With what stands before a colon: "SAS: Red Notice" is another film than "Red Notice". */
export function wholeNameOf(entry: SearchIndexEntry): string {
  const { title } = entry;
  const leading = title.includes(': ') ? doubtfulLeadingWord(title) : undefined;
  const isName = leading && !leading.isKnown && title.includes(`${leading.word}: `);
  return isName ? `${leading.word} ${normalizeTitle(leading.rest)}` : nameOfEntry(entry);
}

/** Without what tells only of subtitles: neither "Der Pate OmU" nor "Il padrino SUB ITA" is a film of its own. */
export function withoutVersion(name: string): string {
  const words = name.split(' ');
  const [before = '', last = ''] = words.slice(-2).map(foldTitle);
  const isPair = [before, last].some(tellsSubtitles) && [before, last].some(isLanguage);
  const isVersion = isSubtitledVersion(last) && !LIKE_A_NAME.test(words.at(-1)!);
  const count = isVersion ? 1 : isPair ? 2 : 0;
  return count === 0 || words.length <= count ? name : words.slice(0, -count).join(' ');
}

function isLanguage(word: string): boolean {
  return !tellsSubtitles(word) && (languagesNamed(word) ?? languageForTag(word)) !== undefined;
}

/** As the film database's titles are known by: "movie:603". */
export function mediaKeyOf(entry: SearchIndexEntry): string | undefined {
  const tmdbId = tmdbIdOf(entry);
  return tmdbId === undefined ? undefined : `${mediaTypeOf(entry)}:${tmdbId}`;
}

export function titleGroupKey(
  mediaType: TmdbMediaType,
  name: string,
  year: number | string = '',
): string {
  return `${mediaType}:title:${keptComparableName(name)}:${year}`;
}

const comparableNames = new Map<string, string>();

function keptComparableName(name: string): string {
  const kept = comparableNames.get(name);
  if (kept !== undefined) return kept;
  if (comparableNames.size >= MAX_KEPT_NAMES) comparableNames.clear();
  const comparable = comparableName(name);
  comparableNames.set(name, comparable);
  return comparable;
}

export function mediaTypeOf({ mediaKind }: Pick<SearchIndexEntry, 'mediaKind'>): TmdbMediaType {
  return mediaKind === 'series' ? 'tv' : 'movie';
}

/** Some sources write 0 for none. */
function tmdbIdOf({ tmdbId }: SearchIndexEntry): string | undefined {
  return tmdbId && tmdbId !== '0' ? tmdbId : undefined;
}
