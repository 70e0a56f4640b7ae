import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { normalizeTitle, titleReadings } from '../../titles/names/normalize_title.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import {
  groupLocalEntries,
  LocalCatalogGroup,
  mediaTypeOf,
  nameOfEntry,
  numberGroupKey,
  titleGroupKey,
  wholeNameOf,
} from './local_catalog_group.ts';
import { rankScore, type SearchQuery } from './rank_score.ts';
import type { ScoredSearchItem, SourceAvailability } from './source_availability.ts';

const MAX_ITEMS = 40;

export interface FoundTitles {
  /** In the order of the film database. */
  readonly known: readonly TmdbListItem[];
  /** What the sources have, by `groupLocalEntries`. */
  readonly local: ReadonlyMap<string, LocalCatalogGroup>;
  readonly preferredLanguage: string;
}

interface Title {
  readonly mediaType: TmdbMediaType;
  readonly tmdbId?: string;
  readonly normalizedTitle: string;
  /** All that sources may call it. */
  readonly readings: readonly string[];
  readonly year?: number;
}

/** Each title once, with all that the sources have of it. */
export function mergeAndRank(
  query: SearchQuery,
  { known, local, preferredLanguage }: FoundTitles,
): SourceAvailability {
  const entries = [...local.values()].flatMap((group) => group.entries);
  const named = groupLocalEntries(entries, wholeNameOf);
  const scored: { readonly item: ScoredSearchItem; readonly score: number }[] = [];
  const add = (item: TmdbListItem, title: Title, group?: LocalCatalogGroup): void => {
    const languageCodes = preferredFirst(group?.languageCodes ?? new Set(), preferredLanguage);
    const multiLanguage = group?.isMultiLanguage ?? false;
    const score = rankScore(query, {
      ...title,
      isLocal: group !== undefined,
      isInPreferredLanguage: multiLanguage || languageCodes.has(preferredLanguage),
      position: Math.min(scored.length, known.length),
    });
    const localCount = group?.entries.length ?? 0;
    const pickedEntry = group?.pickEntry(preferredLanguage);
    scored.push({ item: { item, localCount, languageCodes, multiLanguage, pickedEntry }, score });
  };

  const items = known.map((item) => ({ item, title: titleOfItem(item) }));
  const surely = items.map(({ title }) => takeGroup(named, title)?.entries ?? []);
  // What was before a colon may have been a tag of the source.
  const pending = groupLocalEntries([...named.values()].flatMap((group) => group.entries));
  for (const [place, { item, title }] of items.entries()) {
    const found = [...surely[place]!, ...(takeGroup(pending, title)?.entries ?? [])];
    add(item, title, found.length > 0 ? new LocalCatalogGroup(found) : undefined);
  }
  for (const [key, group] of numberedFirst(new Map(pending))) {
    if (!pending.has(key)) continue;
    const whole = takeGroup(pending, titleOfGroup(group, preferredLanguage)) ?? group;
    for (const one of whole.byCountry()) {
      const item = one.toListItem(one.pickEntry(preferredLanguage));
      add(item, titleOfGroup(one, preferredLanguage), one);
    }
  }

  const ranked = scored.toSorted((a, b) => b.score - a.score).map(({ item }) => item);
  const ofType = (isSeries: boolean): ScoredSearchItem[] =>
    ranked.filter(({ item }) => (item.mediaType === 'tv') === isSeries).slice(0, MAX_ITEMS);
  return { movies: ofType(false), series: ofType(true) };
}

/** Lists name the first ones only. */
function preferredFirst(codes: ReadonlySet<string>, preferred: string): ReadonlySet<string> {
  return codes.has(preferred) ? new Set([preferred, ...codes]) : codes;
}

function titleOfItem({ key, mediaType, title, year }: TmdbListItem): Title {
  return {
    mediaType,
    tmdbId: key.slice(key.indexOf(':') + 1),
    normalizedTitle: normalizeTitle(title),
    readings: titleReadings(title),
    year: Number(year) || undefined,
  };
}

function titleOfGroup(group: LocalCatalogGroup, preferredLanguage: string): Title {
  const picked = group.pickEntry(preferredLanguage);
  const normalizedTitle = nameOfEntry(picked);
  return {
    mediaType: mediaTypeOf(picked),
    tmdbId: group.tmdbId,
    normalizedTitle,
    readings: [normalizedTitle],
    year: group.releaseYear,
  };
}

/** A number tells most of a title, so the others are looked for from there. */
function numberedFirst(
  groups: ReadonlyMap<string, LocalCatalogGroup>,
): (readonly [string, LocalCatalogGroup])[] {
  const isNamed = ({ tmdbId }: LocalCatalogGroup): number => Number(tmdbId === undefined);
  return [...groups].toSorted(([, a], [, b]) => isNamed(a) - isNamed(b));
}

/** Some sources give a title its number, others only its name, with or without the year: all mean the same. */
function takeGroup(
  pending: Map<string, LocalCatalogGroup>,
  { mediaType, tmdbId, readings, year }: Title,
): LocalCatalogGroup | undefined {
  const take = (key: string): readonly SearchIndexEntry[] => {
    const entries = pending.get(key)?.entries ?? [];
    pending.delete(key);
    return entries;
  };
  const numbered = tmdbId === undefined ? [] : take(numberGroupKey(mediaType, tmdbId));
  // The film database may call it in another language than the sources.
  const names = [
    ...readings.map((name) => ({ name, releaseYear: year })),
    ...numbered.map((entry) => ({ name: nameOfEntry(entry), releaseYear: entry.releaseYear })),
  ];
  const named = names.flatMap(({ name, releaseYear = year }) => {
    const yearless = titleGroupKey(mediaType, name);
    const dated =
      releaseYear === undefined
        ? onlyKeyWith(pending, yearless)
        : titleGroupKey(mediaType, name, releaseYear);
    return [...take(dated), ...take(yearless)];
  });
  const entries = [...numbered, ...named];
  return entries.length > 0 ? new LocalCatalogGroup(entries) : undefined;
}

/** Of several years nobody knows which is meant. */
function onlyKeyWith(pending: ReadonlyMap<string, unknown>, beginning: string): string {
  const keys = [...pending.keys()].filter((key) => key !== beginning && key.startsWith(beginning));
  return keys.length === 1 ? keys[0]! : beginning;
}
