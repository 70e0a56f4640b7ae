import {
  isJsonObject,
  type JsonObject,
  listIn,
  textIn,
  textsIn,
} from '../../../platform/json/json_object.ts';
import { readVideo, type StremioVideo } from '../episodes/stremio_video.ts';
import { readMetaPreview, type StremioMetaPreview } from './stremio_meta_preview.ts';

/** All that an addon tells of a title. */
export interface StremioMeta extends StremioMetaPreview {
  readonly background?: string;
  readonly genres: readonly string[];
  readonly cast: readonly string[];
  /** Like "56 min" or "1h56min". */
  readonly runtime?: string;
  /** A time, a year, or the years of the first and the last season. */
  readonly released?: string;
  /** The episodes of a series, in any order. */
  readonly videos: readonly StremioMetaVideo[];
}

export interface StremioMetaVideo extends StremioVideo {
  readonly name: string;
  readonly overview: string;
  readonly thumbnail?: string;
}

export function readMeta(json: JsonObject, id: string): StremioMeta {
  return {
    ...readMetaPreview(json, id),
    background: textIn(json, 'background'),
    genres: textsIn(json, 'genres'),
    cast: textsIn(json, 'cast'),
    runtime: textIn(json, 'runtime'),
    released: textIn(json, 'released') ?? textIn(json, 'releaseInfo') ?? textIn(json, 'year'),
    videos: listIn(json, 'videos').filter(isJsonObject).map(readMetaVideo),
  };
}

function readMetaVideo(json: JsonObject): StremioMetaVideo {
  return {
    ...readVideo(json),
    name: textIn(json, 'title') ?? textIn(json, 'name') ?? '',
    overview: textIn(json, 'overview') ?? textIn(json, 'description') ?? '',
    thumbnail: textIn(json, 'thumbnail'),
  };
}
