/*
 * Holds the details by which a title is displayed, and converts them from JSON and to and from the
 * `snapshot_` columns of a database row. The two readers differ in strictness: JSON without a
 * required text is refused as a whole, while a row always yields a snapshot, with defaults in the
 * gaps.
 */
import { readNumber, readText } from '../platform/database/row_readers.ts';
import type { SqlRow } from '../platform/host/databases.ts';
import { isJsonObject } from '../platform/json/json_object.ts';

/** What is shown of a title without asking anybody. As JSON it is written as it stands. */
export interface ContentSnapshot {
  readonly title: string;
  readonly provider: string;
  readonly mediaType: string;
  readonly overview?: string;
  readonly poster?: string;
  readonly backdrop?: string;
  readonly rating?: number;
  readonly year?: string;
}

/** An episode is shown as its series. */
export function shownMediaType({ mediaType }: { readonly mediaType: string }): string {
  return mediaType === 'episode' ? 'tv' : mediaType;
}

export function contentSnapshotFromJson(json: unknown): ContentSnapshot | undefined {
  if (!isJsonObject(json)) return undefined;
  const { title, provider, mediaType, overview, poster, backdrop, rating, year } = json;
  if (typeof title !== 'string' || typeof provider !== 'string' || typeof mediaType !== 'string') {
    return undefined;
  }
  // An optional field of the wrong type is dropped and the rest is kept: a `rating` of "7" becomes
  // undefined.
  return {
    title,
    provider,
    mediaType,
    overview: text(overview),
    poster: text(poster),
    backdrop: text(backdrop),
    rating: typeof rating === 'number' ? rating : undefined,
    year: text(year),
  };
}

/**
 * The prefix lets these columns be spread into a row that has its own `provider` and `media_type`.
 * Absent values become NULL.
 */
export function snapshotToRow(snapshot: ContentSnapshot): SqlRow {
  return {
    snapshot_title: snapshot.title,
    snapshot_overview: snapshot.overview ?? null,
    snapshot_poster: snapshot.poster ?? null,
    snapshot_backdrop: snapshot.backdrop ?? null,
    snapshot_rating: snapshot.rating ?? null,
    snapshot_year: snapshot.year ?? null,
    snapshot_provider: snapshot.provider,
    snapshot_media_type: snapshot.mediaType,
  };
}

/**
 * Must read the same column names that `snapshotToRow` writes; a renamed column would silently
 * turn into a default or undefined here.
 */
export function rowToSnapshot(row: SqlRow): ContentSnapshot {
  return {
    title: readText(row, 'snapshot_title') ?? '',
    provider: readText(row, 'snapshot_provider') ?? 'tmdb',
    mediaType: readText(row, 'snapshot_media_type') ?? 'movie',
    overview: readText(row, 'snapshot_overview'),
    poster: readText(row, 'snapshot_poster'),
    backdrop: readText(row, 'snapshot_backdrop'),
    rating: readNumber(row, 'snapshot_rating'),
    year: readText(row, 'snapshot_year'),
  };
}

function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
