import type { Address } from '../../../platform/address/address.ts';
import { qualityWordOf } from '../../../titles/names/quality_word.ts';
import { bracketedYearIn } from '../../../titles/names/release_year.ts';
import { parseSeasonEpisode } from '../../../titles/names/season_episode.ts';
import type { MediaKind } from '../../offer/media_kind.ts';

const FILM_FILE = /\.(?:mp4|mkv|avi|flv|m4v)$/i;
const FILM_FOLDER = /\/movie\//i;
const SERIES_FOLDER = /\/series\//i;
const FILM_GROUP = /movie|film|vod/i;
const SERIES_GROUP = /serie|show/i;

/** Playlists don't say what an entry is: title, group, address and kind of file tell it together. */
export function m3uEntryKind(title: string, group = '', url: Address): MediaKind {
  // Finding it takes longer than all that is asked of it.
  const { path } = url;
  const isFile = FILM_FILE.test(path);
  const isFilmGroup = FILM_GROUP.test(group);
  const isSeries = isOfSeries(group, path, isFile);
  // Many channels have numbers that look like those of episodes.
  const maybeEpisode = isFile || isFilmGroup || isSeries;
  if (maybeEpisode && parseSeasonEpisode(title, isSeries)) return 'episode';
  if (!isFile) return 'live';
  if (isFilmGroup || FILM_FOLDER.test(path)) return 'movie';
  if (isSeries) return 'episode';
  const isCalledLikeFilm =
    qualityWordOf(title) !== undefined || bracketedYearIn(title) !== undefined;
  return isCalledLikeFilm ? 'movie' : 'live';
}

/** Whether the group or the address of an entry says that it belongs to a series. */
export function isOfSeries(group = '', path: string, isFile = FILM_FILE.test(path)): boolean {
  return SERIES_GROUP.test(group) || (isFile && SERIES_FOLDER.test(path));
}
