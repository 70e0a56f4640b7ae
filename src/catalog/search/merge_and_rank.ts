import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { titleReadings } from '../../titles/names/normalize_title.ts';
import type { HabitOf } from '../search_index/source_habits.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';
import { LocalCatalogGroup, mediaTypeOf, nameOfEntry } from './local_catalog_group.ts';
import {
  allNamesOf,
  type KnownTitle,
  matchKnownTitles,
  namesOf,
  type OtherTitles,
  takeNamed,
} from './match_known_titles.ts';
import { type RankedTitle, rankScore, type SearchQuery } from './rank_score.ts';
import type { ScoredSearchItem, SourceAvailability } from './source_availability.ts';

const MAX_ITEMS = 40;
/** As if all words were in the name that is shown. */
const FOUND_POINTS = 65;
/** Still less if it alone is there in the viewer's language. */
const SEQUEL_POINTS = 58;

export interface FoundTitles {
  /** In the order of the film database. */
  readonly known: readonly TmdbListItem[];
  /** What the sources have of them, and of others. */
  readonly entries: readonly SearchIndexEntry[];
  readonly preferredLanguage: string;
  /** Of the sources, for the names to show. */
  readonly habitOf: HabitOf;
}

/** Each title once, with all that the sources have of it. */
export function mergeAndRank(
  query: SearchQuery,
  { known, entries, preferredLanguage, habitOf }: FoundTitles,
): SourceAvailability {
  const scored: { readonly item: ScoredSearchItem; readonly score: number }[] = [];
  const add = (
    item: TmdbListItem,
    names: readonly string[],
    group: LocalCatalogGroup,
    { year, atLeast }: Pick<RankedTitle, 'year' | 'atLeast'>,
  ): void => {
    const languageCodes = preferredFirst(group.languageCodes, preferredLanguage);
    const multiLanguage = group.isMultiLanguage;
    const entryIds = group.entries.map(({ id }) => id);
    const localCount = entryIds.length;
    const score = rankScore(query, {
      names,
      year,
      atLeast,
      isLocal: localCount > 0,
      isInPreferredLanguage: multiLanguage || languageCodes.has(preferredLanguage),
      position: Math.min(scored.length, known.length),
    });
    const pickedEntry = localCount > 0 ? group.pickEntry(preferredLanguage) : undefined;
    const found = { item, localCount, languageCodes, multiLanguage, entryIds, pickedEntry };
    scored.push({ item: found, score });
  };

  const { titles, others } = matchKnownTitles(query, known, entries);
  for (const title of titles) {
    const { item, year, entries: own } = title;
    const atLeast = titles.some((other) => isSequelOf(title, other)) ? SEQUEL_POINTS : FOUND_POINTS;
    add(item, allNamesOf(item, own), new LocalCatalogGroup(own), { year, atLeast });
  }
  for (const group of wholeGroups(others)) {
    const picked = group.pickEntry(preferredLanguage);
    // "CSI: Vegas" is known as "vegas", but nobody types that. One word alone may be the tag of a source.
    const written = query.text.includes(' ') ? titleReadings(picked.title) : [];
    const names = [
      nameOfEntry(picked),
      ...written,
      ...namesOf(group.entries).map(({ name }) => name),
    ];
    add(group.toListItem(picked, habitOf), names, group, { year: group.releaseYear });
  }

  const ranked = scored.toSorted((a, b) => b.score - a.score).map(({ item }) => item);
  const ofType = (isSeries: boolean): ScoredSearchItem[] =>
    ranked.filter(({ item }) => (item.mediaType === 'tv') === isSeries).slice(0, MAX_ITEMS);
  return { movies: ofType(false), series: ofType(true) };
}

/** Who types "der pate" means "The Godfather", not its second part, though the film database finds both. */
function isSequelOf({ item, names }: KnownTitle, other: KnownTitle): boolean {
  const [name = ''] = names;
  const [first = ''] = other.names;
  return (
    item.mediaType === other.item.mediaType && name !== first && ` ${name} `.includes(` ${first} `)
  );
}

/** Lists name the first ones only. */
function preferredFirst(codes: ReadonlySet<string>, preferred: string): ReadonlySet<string> {
  return codes.has(preferred) ? new Set([preferred, ...codes]) : codes;
}

/** Some sources give a title its number, others only its name, with or without the year: all mean the same. */
function wholeGroups(others: OtherTitles): readonly LocalCatalogGroup[] {
  // A number tells most of a title, so the others are looked for from there.
  const isNamed = ({ tmdbId }: LocalCatalogGroup): number => Number(tmdbId === undefined);
  const numberedFirst = [...others].toSorted(([, a], [, b]) => isNamed(a) - isNamed(b));
  return numberedFirst.flatMap(([key, { entries, tmdbId, releaseYear }]) => {
    if (!others.has(key)) return [];
    const numbered = tmdbId === undefined ? [] : entries;
    if (tmdbId !== undefined) others.delete(key);
    const names = namesOf(entries, releaseYear);
    const named = takeNamed(others, mediaTypeOf(entries[0]!), names);
    return new LocalCatalogGroup([...numbered, ...named]).byCountry();
  });
}
