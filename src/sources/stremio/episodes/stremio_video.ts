import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import { decimalInteger } from '../../adapters/decimal_integer.ts';

const TIME_WITHOUT_ZONE = /[T ][\d:.]+$/i;

/** An episode as an addon lists it. */
export interface StremioVideo {
  readonly id: string;
  readonly season?: number;
  readonly episode?: number;
  readonly releasedMs?: number;
}

/** What isn't there, or is no episode, is left out: the list only helps to find numbers. */
export function readVideos(document: unknown): readonly StremioVideo[] {
  const meta = isJsonObject(document) ? document['meta'] : undefined;
  const videos = isJsonObject(meta) ? meta['videos'] : undefined;
  return Array.isArray(videos) ? videos.filter(isJsonObject).map(readVideo) : [];
}

export function readVideo(json: JsonObject): StremioVideo {
  const { id, season, episode, number, released, firstAired } = json;
  return {
    id: typeof id === 'string' ? id : '',
    season: wholeNumber(season),
    episode: wholeNumber(episode ?? number),
    releasedMs: timeOf(released ?? firstAired),
  };
}

function wholeNumber(value: unknown): number | undefined {
  if (typeof value === 'string') return decimalInteger(value.trim());
  return typeof value === 'number' ? Math.trunc(value) : undefined;
}

/** Without a zone the day counts as written, whatever the zone of this device. */
function timeOf(value: unknown): number | undefined {
  if (typeof value !== 'string') return undefined;
  return parseIsoTime(value.replace(TIME_WITHOUT_ZONE, '$&Z'))?.getTime();
}
