import { buildSearchText, formerName } from '../../../titles/names/normalize_title.ts';
import { parseReleaseYear } from '../../../titles/names/release_year.ts';
import type { SearchIndexEntry } from '../../offer/search_index_entry.ts';

/** Finds the series that the episodes of one playlist belong to: playlists name none. */
export class PlaylistSeries {
  private readonly numbers = new Map<string, number>();

  /** The entry, and before the first episode of a series that series as a panel would list it. */
  withSeries(entry: SearchIndexEntry): readonly SearchIndexEntry[] {
    const { sourceId, mediaKind, seriesTitle, normalizedSeriesTitle, seasonNumber } = entry;
    const isNumbered = mediaKind === 'episode' && seasonNumber !== undefined;
    if (!isNumbered || !seriesTitle || !normalizedSeriesTitle) return [entry];
    const releaseYear = parseReleaseYear(seriesTitle);
    // Places and favourites are kept under it, also for other devices. "┃FR┃ Heat" was "fr heat" once.
    const former = formerName(seriesTitle);
    const name = former.endsWith(` ${normalizedSeriesTitle}`) ? former : normalizedSeriesTitle;
    const id = `m3u_series_${sourceId}_${name}_${releaseYear ?? ''}`;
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
}
