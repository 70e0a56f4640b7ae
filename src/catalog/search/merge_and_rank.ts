import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import { LocalCatalogGroup, numberGroupKey, titleGroupKey } from './local_catalog_group.ts';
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
  readonly year?: number;
}

/** Each title once, with all that the sources have of it. */
export function mergeAndRank(
  query: SearchQuery,
  { known, local, preferredLanguage }: FoundTitles,
): SourceAvailability {
  const pending = new Map(local);
  const scored: { readonly item: ScoredSearchItem; readonly score: number }[] = [];
  const add = (item: TmdbListItem, title: Title, group?: LocalCatalogGroup): void => {
    const languageCodes = group?.languageCodes ?? new Set();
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

  for (const item of known) {
    const title = titleOfItem(item);
    add(item, title, takeGroup(pending, title));
  }
  for (const [key, group] of local) {
    if (!pending.has(key)) continue;
    const picked = group.pickEntry(preferredLanguage);
    const item = group.toListItem(picked);
    const title = {
      mediaType: item.mediaType,
      tmdbId: group.tmdbId,
      normalizedTitle: picked.normalizedTitle,
      year: group.releaseYear,
    };
    add(item, title, takeGroup(pending, title));
  }

  const ranked = scored.toSorted((a, b) => b.score - a.score).map(({ item }) => item);
  const ofType = (isSeries: boolean): ScoredSearchItem[] =>
    ranked.filter(({ item }) => (item.mediaType === 'tv') === isSeries).slice(0, MAX_ITEMS);
  return { movies: ofType(false), series: ofType(true) };
}

function titleOfItem({ key, mediaType, title, year }: TmdbListItem): Title {
  return {
    mediaType,
    tmdbId: key.slice(key.indexOf(':') + 1),
    normalizedTitle: normalizeTitle(title),
    year: Number(year) || undefined,
  };
}

/** Some sources give a title its number, others only its name: both are the same title. */
function takeGroup(
  pending: Map<string, LocalCatalogGroup>,
  { mediaType, tmdbId, normalizedTitle, year }: Title,
): LocalCatalogGroup | undefined {
  const take = (key: string): LocalCatalogGroup | undefined => {
    const group = pending.get(key);
    pending.delete(key);
    return group;
  };
  const numbered = tmdbId === undefined ? undefined : take(numberGroupKey(mediaType, tmdbId));
  const named =
    take(titleGroupKey(mediaType, normalizedTitle, year)) ??
    take(titleGroupKey(mediaType, normalizedTitle));
  if (!numbered || !named) return numbered ?? named;
  return new LocalCatalogGroup([...numbered.entries, ...named.entries]);
}
