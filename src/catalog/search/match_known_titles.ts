import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { looseName } from '../../titles/names/comparable_name.ts';
import { titleReadings } from '../../titles/names/normalize_title.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import {
  groupLocalEntries,
  type LocalCatalogGroup,
  nameOfEntry,
  titleGroupKey,
  wholeNameOf,
  withoutVersion,
} from './local_catalog_group.ts';
import { hasWords, type SearchQuery } from './rank_score.ts';

/** A title that the film database found, with all that the sources have of it. */
export interface KnownTitle {
  readonly item: TmdbListItem;
  /** Normalised. */
  readonly names: readonly string[];
  readonly year?: number;
  readonly entries: SearchIndexEntry[];
}

/** What the sources have of other titles, by `groupLocalEntries`. */
export type OtherTitles = Map<string, LocalCatalogGroup>;

/** Tells which entries are which of the titles that the film database found. */
export function matchKnownTitles(
  query: SearchQuery,
  known: readonly TmdbListItem[],
  entries: readonly SearchIndexEntry[],
): { readonly titles: readonly KnownTitle[]; readonly others: OtherTitles } {
  const titles = known.map((item): KnownTitle => {
    const year = Number(item.year) || undefined;
    return { item, names: titleReadings(item.title), year, entries: [] };
  });
  const whole = groupLocalEntries(entries, wholeNameOf);
  for (const { item, entries: own } of titles) own.push(...take(whole, item.key));
  takeOwn(titles, whole);
  // What was before a colon may have been a tag of the source.
  const others = groupVersions([...whole.values()].flatMap((group) => group.entries));
  takeOwn(titles, others);
  takeRenamed(titles, others);
  takeTyped(query, titles, others);
  return { titles, others };
}

function groupVersions(entries: readonly SearchIndexEntry[]): OtherTitles {
  const names = new Map(entries.map((entry) => [entry, withoutVersion(nameOfEntry(entry))]));
  const isVersion = (entry: SearchIndexEntry): boolean => names.get(entry) !== nameOfEntry(entry);
  // The first one is played.
  const sorted = entries.toSorted((a, b) => Number(isVersion(a)) - Number(isVersion(b)));
  return groupLocalEntries(sorted, (entry) => names.get(entry)!);
}

function takeOwn(titles: readonly KnownTitle[], others: OtherTitles): void {
  for (const { item, names, year, entries } of titles) {
    const own = names.map((name) => ({ name, year }));
    entries.push(...takeNamed(others, item.mediaType, own));
  }
}

/** The film database may call a title in another language than the sources. */
function takeRenamed(titles: readonly KnownTitle[], others: OtherTitles): void {
  for (const { item, names, year, entries } of titles) {
    const original = titleReadings(item.originalTitle ?? '').map((name) => ({ name, year }));
    const written = namesOf(entries, year, names);
    entries.push(...takeNamed(others, item.mediaType, [...original, ...written]));
  }
}

/**
 * The film database also finds titles by names that it doesn't tell, "Angels & Demons" for "illuminati". What a source
 * calls exactly as somebody types it is the only one of its year, or one that only lacks its article.
 */
function takeTyped(
  { text }: SearchQuery,
  titles: readonly KnownTitle[],
  others: OtherTitles,
): void {
  const isCalledAlike = ({ item }: KnownTitle): boolean =>
    looseName(item.title) === looseName(text);
  const isRenamed = ({ item, entries }: KnownTitle): boolean =>
    !allNamesOf(item, entries).some((name) => hasWords(name, text));
  for (const { item, year } of titles) {
    // Without its year "Heat" may be another film than "The Heat".
    const key = titleGroupKey(item.mediaType, text, year);
    if (year === undefined || !others.has(key)) continue;
    const ofItsYear = titles.filter(
      (other) => other.item.mediaType === item.mediaType && other.year === year,
    );
    const alike = ofItsYear.filter(isCalledAlike);
    const [meant, ...namesakes] = alike.length > 0 ? alike : ofItsYear.filter(isRenamed);
    if (!meant || namesakes.length > 0) continue;
    meant.entries.push(...takeNamed(others, item.mediaType, [{ name: text, year }]));
  }
}

/** What a title may be looked for by: the name that is shown comes first. */
export function allNamesOf(
  { title, originalTitle = '' }: TmdbListItem,
  entries: readonly SearchIndexEntry[],
): readonly string[] {
  const known = [title, originalTitle].flatMap(titleReadings);
  return [...known, ...namesOf(entries).map(({ name }) => name)];
}

interface DatedName {
  readonly name: string;
  readonly year?: number;
}

/** Each once. Some sources tell the year, others don't. A title's own names may end like those of versions. */
export function namesOf(
  entries: readonly SearchIndexEntry[],
  year?: number,
  own: readonly string[] = [],
): readonly DatedName[] {
  const names = entries.map((entry): [string, DatedName] => {
    const one = { name: nameOfEntry(entry), year: entry.releaseYear ?? year };
    return [`${one.year} ${one.name}`, one];
  });
  return [...new Map(names).values()].map((one) =>
    own.includes(one.name) ? one : { ...one, name: withoutVersion(one.name) },
  );
}

/** Takes what is called so, with or without the year. */
export function takeNamed(
  others: OtherTitles,
  mediaType: TmdbMediaType,
  names: readonly DatedName[],
): readonly SearchIndexEntry[] {
  return names.flatMap(({ name, year }) => {
    if (name === '' || others.size === 0) return [];
    const yearless = titleGroupKey(mediaType, name);
    const dated = year === undefined ? onlyKeyWith(others, yearless) : `${yearless}${year}`;
    return [...take(others, dated), ...take(others, yearless)];
  });
}

function take(others: OtherTitles, key: string): readonly SearchIndexEntry[] {
  const found = others.get(key)?.entries ?? [];
  others.delete(key);
  return found;
}

/** Of several years nobody knows which is meant. */
function onlyKeyWith(others: OtherTitles, beginning: string): string {
  const keys = [...others.keys()].filter((key) => key !== beginning && key.startsWith(beginning));
  return keys.length === 1 ? keys[0]! : beginning;
}
