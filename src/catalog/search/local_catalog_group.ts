import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { cleanCatalogTitle } from '../../titles/names/clean_catalog_title.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';

/** All that the user's sources have of one film or series. */
export class LocalCatalogGroup {
  constructor(readonly entries: readonly SearchIndexEntry[]) {}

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

  toListItem(picked: SearchIndexEntry): TmdbListItem {
    const { tmdbId } = this;
    const mediaType = mediaTypeOf(picked);
    return {
      key: tmdbId === undefined ? `local:${picked.id}` : `${mediaType}:${tmdbId}`,
      title: cleanCatalogTitle(picked.seriesTitle ?? picked.title),
      overview: '',
      provider: tmdbId === undefined ? 'local' : 'tmdb',
      mediaType,
      posterUrl: this.entries.find(({ posterUrl }) => posterUrl !== undefined)?.posterUrl,
      year: this.releaseYear?.toString(),
      genreIds: [],
    };
  }
}

/** Films and series by what tells them apart, in the order of their first entries. */
export function groupLocalEntries(
  entries: readonly SearchIndexEntry[],
): Map<string, LocalCatalogGroup> {
  // Some sources give a title its number, others only its name.
  const numbers = new Map<string, string>();
  for (const entry of entries) {
    const tmdbId = tmdbIdOf(entry);
    if (tmdbId !== undefined) numbers.set(titleKeyOf(entry), tmdbId);
  }
  const groups = new Map<string, SearchIndexEntry[]>();
  for (const entry of entries) {
    const tmdbId = tmdbIdOf(entry) ?? numbers.get(titleKeyOf(entry));
    const key =
      tmdbId === undefined ? titleKeyOf(entry) : numberGroupKey(mediaTypeOf(entry), tmdbId);
    const group = groups.get(key);
    if (group) group.push(entry);
    else groups.set(key, [entry]);
  }
  return new Map([...groups].map(([key, members]) => [key, new LocalCatalogGroup(members)]));
}

function titleKeyOf(entry: SearchIndexEntry): string {
  return titleGroupKey(mediaTypeOf(entry), entry.normalizedTitle, entry.releaseYear);
}

export function numberGroupKey(mediaType: TmdbMediaType, tmdbId: string): string {
  return `${mediaType}:tmdb:${tmdbId}`;
}

export function titleGroupKey(
  mediaType: TmdbMediaType,
  normalizedTitle: string,
  year: number | string = '',
): string {
  return `${mediaType}:title:${normalizedTitle}:${year}`;
}

export function mediaTypeOf({ mediaKind }: Pick<SearchIndexEntry, 'mediaKind'>): TmdbMediaType {
  return mediaKind === 'series' ? 'tv' : 'movie';
}

/** Some sources write 0 for none. */
function tmdbIdOf({ tmdbId }: SearchIndexEntry): string | undefined {
  return tmdbId && tmdbId !== '0' ? tmdbId : undefined;
}
