/*
 * Translates search index entries into flat SQLite rows and back. The repository writes through
 * the one direction in `stageAndReplace` and `writeEntries`, and sends the rows of its entry
 * queries through the other. Both directions must agree on column names and encodings: kinds,
 * protocols and signals as text, aliases as a JSON array, languages as a comma-separated list.
 * Reading is the more lenient side, putting a default or undefined where a column yields nothing
 * usable.
 */
import { readTime } from '../../core/storage/time_columns.ts';
import { Address } from '../../platform/address/address.ts';
import { readFlag, readNumber, readText } from '../../platform/database/row_readers.ts';
import type { SqlRow, SqlValue } from '../../platform/host/databases.ts';
import { MediaKind } from '../../sources/offer/media_kind.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import { PlaybackLanguageSignal } from '../../titles/language/language_verdict.ts';

/** The columns of one row of the table `search_index_entries`. */
export function searchIndexEntryToRow(entry: SearchIndexEntry) {
  // Sorted, so that the same set gives the same text whatever order its codes were added in.
  const languages = [...entry.languageCodes].toSorted();
  // Absent values become null. `language_code` is filled only for a single language: {pt} gives
  // "pt" in both columns, {pt, en} gives null and "en,pt", and an empty set gives null in both.
  // The list has no spaces, since `hasLanguage` looks for ",pt," in it. ISO times sort as text in
  // order of time, which `newestEntries` needs.
  return {
    id: entry.id,
    source_id: entry.sourceId,
    media_kind: MediaKind.textOf(entry.mediaKind),
    title: entry.title,
    normalized_title: entry.normalizedTitle,
    normalized_aliases: JSON.stringify(entry.normalizedAliases),
    search_text_normalized: entry.searchTextNormalized,
    tmdb_id: entry.tmdbId ?? null,
    imdb_id: entry.imdbId ?? null,
    series_title: entry.seriesTitle ?? null,
    normalized_series_title: entry.normalizedSeriesTitle ?? null,
    season_number: entry.seasonNumber ?? null,
    episode_number: entry.episodeNumber ?? null,
    stream_id: entry.streamId ?? null,
    series_id: entry.seriesId ?? null,
    episode_id: entry.episodeId ?? null,
    stream_url: entry.streamUrl?.toString() ?? null,
    protocol: StreamProtocol.textOf(entry.protocol),
    container_extension: entry.containerExtension ?? null,
    quality_hint: entry.qualityHint ?? null,
    group_title: entry.groupTitle ?? null,
    release_year: entry.releaseYear ?? null,
    poster_url: entry.posterUrl ?? null,
    language_code: (languages.length === 1 ? languages[0] : undefined) ?? null,
    language_codes: languages.join(',') || null,
    language_multi: entry.languageMulti ? 1 : 0,
    language_signal: PlaybackLanguageSignal.textOf(entry.languageSignal),
    last_indexed_at: entry.lastIndexedAt.toISOString(),
  } satisfies Record<string, SqlValue>;
}

/**
 * Must cope with partial rows too: `tellOfTitles` selects only some columns, so its entries carry
 * fallbacks for the rest, such as the protocol "unknown", and aren't fit for writing back.
 */
export function searchIndexEntryFromRow(row: SqlRow): SearchIndexEntry {
  return {
    id: readText(row, 'id') ?? '',
    sourceId: readText(row, 'source_id') ?? '',
    mediaKind: MediaKind.fromText(row['media_kind'], 'movie'),
    title: readText(row, 'title') ?? '',
    normalizedTitle: readText(row, 'normalized_title') ?? '',
    normalizedAliases: readTextList(readText(row, 'normalized_aliases')),
    searchTextNormalized: readText(row, 'search_text_normalized') ?? '',
    tmdbId: readText(row, 'tmdb_id'),
    imdbId: readText(row, 'imdb_id'),
    seriesTitle: readText(row, 'series_title'),
    normalizedSeriesTitle: readText(row, 'normalized_series_title'),
    seasonNumber: readInteger(row, 'season_number'),
    episodeNumber: readInteger(row, 'episode_number'),
    streamId: readInteger(row, 'stream_id'),
    seriesId: readInteger(row, 'series_id'),
    episodeId: readInteger(row, 'episode_id'),
    streamUrl: Address.parse(readText(row, 'stream_url') ?? ''),
    protocol: StreamProtocol.fromText(row['protocol'], 'unknown'),
    containerExtension: readText(row, 'container_extension'),
    qualityHint: readText(row, 'quality_hint'),
    groupTitle: readText(row, 'group_title'),
    releaseYear: readInteger(row, 'release_year'),
    posterUrl: readText(row, 'poster_url'),
    languageCodes: readLanguages(row),
    languageMulti: readFlag(row, 'language_multi'),
    languageSignal: PlaybackLanguageSignal.fromText(row['language_signal'], 'neutral'),
    lastIndexedAt: readTime(row, 'last_indexed_at') ?? new Date(0),
  };
}

/** The texts of a JSON array; none when it is something else. */
export function readTextList(json: string | undefined): string[] {
  try {
    const value: unknown = JSON.parse(json ?? '[]');
    // Other items become text: [1,"a"] gives "1" and "a", while an object or null gives an empty
    // list.
    return Array.isArray(value) ? value.map(String) : [];
  } catch {
    // One damaged row must not spoil a whole list.
    return [];
  }
}

function readLanguages(row: SqlRow): ReadonlySet<string> {
  // Splitting an empty text leaves one empty piece, which the filter drops.
  const codes = (readText(row, 'language_codes') ?? '').split(',').filter(Boolean);
  const code = readText(row, 'language_code');
  // The single code counts only when the list is empty; otherwise the list wins, even if it lacks
  // that code.
  return new Set(codes.length === 0 && code ? [code] : codes);
}

/**
 * Cuts fractions towards zero, 3.7 to 3, and keeps undefined, which `Math.trunc` would turn into
 * NaN.
 */
function readInteger(row: SqlRow, column: string): number | undefined {
  const value = readNumber(row, column);
  return value === undefined ? undefined : Math.trunc(value);
}
