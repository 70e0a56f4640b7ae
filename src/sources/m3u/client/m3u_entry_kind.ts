import type { Address } from '../../../platform/address/address.ts';
import { qualityWordOf } from '../../../titles/names/quality_word.ts';
import { parseSeasonEpisode } from '../../../titles/names/season_episode.ts';
import type { MediaKind } from '../../offer/media_kind.ts';

const FILM_FILE = /\.(?:mp4|mkv|avi|flv|m4v)$/i;
const FILM_GROUP = /movie|film|vod/i;
const SERIES_GROUP = /serie|show/i;

/** Playlists don't say what an entry is: title, group and kind of file tell it together. */
export function m3uEntryKind(title: string, group = '', url: Address): MediaKind {
  const isFile = FILM_FILE.test(url.path);
  const isFilmGroup = FILM_GROUP.test(group);
  const isSeriesGroup = SERIES_GROUP.test(group);
  // Many channels have numbers that look like those of episodes.
  const maybeEpisode = isFile || isFilmGroup || isSeriesGroup;
  if (maybeEpisode && parseSeasonEpisode(title)) return 'episode';
  if (!isFile) return 'live';
  if (isFilmGroup) return 'movie';
  if (isSeriesGroup) return 'episode';
  return qualityWordOf(title) === undefined ? 'live' : 'movie';
}
