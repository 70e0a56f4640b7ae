import { countryOfSeries } from '../../../titles/names/country_in_brackets.ts';
import { buildSearchText, formerName } from '../../../titles/names/normalize_title.ts';
import { parseReleaseYear } from '../../../titles/names/release_year.ts';
import type { SearchIndexEntry } from '../../offer/search_index_entry.ts';

interface KnownSeries {
  readonly title: string;
  readonly id: string;
  readonly releaseYear?: number;
}

/** Finds the series that the episodes of one playlist belong to: playlists name none. */
export class PlaylistSeries {
  private readonly numbers = new Map<string, number>();
  /** By the id, the country of the first series that has one: only another one needs an id of its own. */
  private readonly countries = new Map<string, string>();
  /** Playlists list the episodes of a series one after the other. */
  private last: KnownSeries = { title: '', id: '' };

  /** The entry, and before the first episode of a series that series as a panel would list it. */
  withSeries(entry: SearchIndexEntry): readonly SearchIndexEntry[] {
    const { sourceId, mediaKind, seriesTitle, normalizedSeriesTitle, seasonNumber } = entry;
    const isNumbered = mediaKind === 'episode' && seasonNumber !== undefined;
    if (!isNumbered || !seriesTitle || !normalizedSeriesTitle) return [entry];
    if (seriesTitle !== this.last.title) {
      this.last = this.identify(sourceId, seriesTitle, normalizedSeriesTitle);
    }
    const { id, releaseYear } = this.last;
    const known = this.numbers.get(id);
    const seriesId = known ?? this.numbers.size + 1;
    const episode = { ...entry, seriesId };
    if (known !== undefined) return [episode];
    this.numbers.set(id, seriesId);
    const series: SearchIndexEntry = {
      id,
      sourceId,
      mediaKind: 'series',
      title: seriesTitle,
      normalizedTitle: normalizedSeriesTitle,
      normalizedAliases: [],
      searchTextNormalized: buildSearchText(seriesTitle, normalizedSeriesTitle),
      seriesId,
      protocol: 'unknown',
      qualityHint: 'Series',
      groupTitle: entry.groupTitle,
      releaseYear,
      posterUrl: entry.posterUrl,
      languageCodes: entry.languageCodes,
      languageMulti: entry.languageMulti,
      languageSignal: entry.languageSignal,
      lastIndexedAt: entry.lastIndexedAt,
    };
    return [series, episode];
  }

  private identify(sourceId: string, title: string, normalizedTitle: string): KnownSeries {
    const releaseYear = parseReleaseYear(title);
    // Places and favourites are kept under it, also for other devices. "┃FR┃ Heat" was "fr heat" once.
    const former = formerName(title);
    const name = former.endsWith(` ${normalizedTitle}`) ? former : normalizedTitle;
    const idOf = (text: string) => `m3u_series_${sourceId}_${text}_${releaseYear ?? ''}`;
    const id = idOf(name);
    const country = countryOfSeries(title);
    const first = this.countries.get(id) ?? country;
    if (country === undefined || first === undefined) return { title, id, releaseYear };
    this.countries.set(id, first);
    return { title, id: country === first ? id : idOf(`${name} ${country}`), releaseYear };
  }
}
