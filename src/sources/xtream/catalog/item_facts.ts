/*
 * Reads single facts about a title out of the loosely typed items of a panel: its ids, year, file
 * type and quality. The functions keep no state and don't throw for a missing member; they answer
 * with undefined, an empty object or a fallback. `normalizeExtension` comes before
 * `protocolOfExtension`, which compares only lower-case extensions without a dot.
 */
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { parseReleaseYear } from '../../../titles/names/release_year.ts';
import type { StreamProtocol } from '../../offer/stream_protocol.ts';
import { jsonLooseInt, jsonTrimmedString } from '../client/json_fields.ts';

const IMDB_ID = /^tt\d+$/i;
const TMDB_ID = /^\d+$/;
/**
 * Not anchored at the end, so "2008-01-20" gives 2008.
 */
const YEAR = /^(?:19|20)\d{2}/;

export interface ExternalIds {
  readonly tmdbId?: string;
  readonly imdbId?: string;
}

/** The ids in the member "tmdb", where panels write either. */
export function parseExternalIds(item: JsonObject): ExternalIds {
  const id = jsonTrimmedString(item, 'tmdb') ?? '';
  if (IMDB_ID.test(id)) return { imdbId: id.toLowerCase() };
  // Some panels write "0" where they know no id; kept, it would tie unrelated titles together.
  return TMDB_ID.test(id) && id !== '0' ? { tmdbId: id } : {};
}

export function releaseYearOf(item: JsonObject, title: string): number | undefined {
  const date = jsonTrimmedString(item, 'releaseDate') ?? jsonTrimmedString(item, 'release_date');
  const [year] = YEAR.exec(date ?? '') ?? [];
  // The title is asked only when the date doesn't begin with a year from 1900 to 2099.
  return year === undefined ? parseReleaseYear(title) : Number(year);
}

/** A file extension without its dot. */
export function normalizeExtension(value: string | undefined, fallback: string): string {
  // ".MKV" becomes "mkv"; a value that is blank or only a dot ends as the fallback. Only the first
  // dot is removed.
  return (value ?? fallback).trim().replace('.', '').toLowerCase() || fallback;
}

export function protocolOfExtension(extension: string): StreamProtocol {
  if (extension === 'm3u8') return 'hlsManifest';
  return extension === 'ts' ? 'mpegTs' : 'progressive';
}

export function xtreamQualityFromName(item: JsonObject): string | undefined {
  const name = (jsonTrimmedString(item, 'name') ?? '').toLowerCase();
  if (/2160p|uhd|4k/.test(name)) return '4K';
  if (/1080p|fhd/.test(name)) return '1080p';
  // The matched text is itself the label, in lower case because the name was lowered above.
  return /720p/.exec(name)?.[0] ?? /480p/.exec(name)?.[0];
}

/** The quality of an episode, from the height of its picture. */
export function xtreamQualityFromInfo({ info }: JsonObject): string | undefined {
  const video = isJsonObject(info) ? info['video'] : undefined;
  const height = isJsonObject(video) ? (jsonLooseInt(video, 'height') ?? 0) : 0;
  if (height <= 0) return undefined;
  // The limit lies below 2160, so a film cropped to 2076 lines still counts as 4K.
  if (height >= 2000) return '4K';
  if (height >= 1080) return '1080p';
  if (height >= 720) return '720p';
  // All from 480 to 719 is "480p", 576 lines included.
  return height < 480 ? 'SD' : '480p';
}
