import { foldTitle } from '../../../core/letters/title_accents.ts';
import type { Address } from '../../../platform/address/address.ts';
import { qualityWordOf } from '../../../titles/names/quality_word.ts';
import { bracketedYearIn } from '../../../titles/names/release_year.ts';
import {
  isClearlyEpisode,
  type IsOfSeries,
  parseSeasonEpisode,
} from '../../../titles/names/season_episode.ts';
import { FILM_GROUP_WORDS, SERIES_GROUP_WORDS } from '../../../titles/words/group_words.ts';
import { JOINING_WORDS } from '../../../titles/words/name_words.ts';
import type { MediaKind } from '../../offer/media_kind.ts';

const FILM_FILE = /\.(?:mp4|mkv|avi|flv|m4v)$/i;
const FILM_FOLDER = /\/movie\//i;
const SERIES_FOLDER = /\/series\//i;
const LIVE_FOLDER = /\/live\//i;
/** "24/7 JOHN WICK CHAPTER 4" never ends. */
const ROUND_THE_CLOCK = /\b24[/x -]7\b/i;
const FILM_GROUP = new RegExp([...FILM_GROUP_WORDS].join('|'));
const SERIES_GROUP = new RegExp([...SERIES_GROUP_WORDS].join('|'));
/** "VOD EN SERIES" are in English, and "VOD SI SERIES" in Slovenian. */
const JOINTS = [...JOINING_WORDS].filter((word) => word !== 'en' && word !== 'si').join('|');
const JOINT = ` ?[&+/,] ?| (?:${JOINTS}) `;
/** Not that of "VOD & Series" nor of "Series/VOD", but that of "FR/VOD Series". */
const VOD_ALONE = new RegExp(`(?<!(?:${SERIES_GROUP.source}).*(?:${JOINT}))vod(?!${JOINT})`);

/** Playlists don't say what an entry is: title, group, address and kind of file tell it together. */
export function m3uEntryKind(title: string, group = '', url: Address): MediaKind {
  // Finding it takes longer than all that is asked of it.
  const { path } = url;
  const isFile = FILM_FILE.test(path);
  const { hasFilms, hasSeries } = contentOf(group);
  const isSeries = isOfSeries(group, path, isFile);
  if (!isFile) {
    const isEpisode =
      (hasFilms || hasSeries) &&
      !LIVE_FOLDER.test(path) &&
      isClearlyEpisode(title, isSeries, SERIES_FOLDER.test(path)) &&
      !ROUND_THE_CLOCK.test(`${group} ${title}`);
    return isEpisode ? 'episode' : 'live';
  }
  if (parseSeasonEpisode(title, isSeries)) return 'episode';
  if (hasFilms || FILM_FOLDER.test(path)) return 'movie';
  if (isSeries) return 'episode';
  const isCalledLikeFilm =
    qualityWordOf(title) !== undefined || bracketedYearIn(title) !== undefined;
  return isCalledLikeFilm ? 'movie' : 'live';
}

/** Whether the address of an entry, or else its group, says that it belongs to a series. */
function isOfSeries(group: string, path: string, isFile: boolean): IsOfSeries {
  const { hasFilms, hasSeries, isSeries } = contentOf(group);
  // Channels lie in any folder.
  if (!isFile && !hasFilms && !hasSeries) return false;
  if (SERIES_FOLDER.test(path)) return true;
  // Only what ends like a file can be a film.
  if (!isFile) return hasSeries;
  return FILM_FOLDER.test(path) ? false : isSeries;
}

/** Playlists list the titles of a group one after the other. */
let last = { group: '', hasFilms: false, hasSeries: false, isSeries: false as IsOfSeries };

function contentOf(group: string): typeof last {
  if (group !== last.group) {
    const text = foldTitle(group);
    const hasFilms = FILM_GROUP.test(text);
    const hasSeries = SERIES_GROUP.test(text);
    // Of "Movies & Series" nobody knows, but "VOD SERIES" are series.
    const isMixed = hasFilms && hasSeries && FILM_GROUP.test(text.replace(VOD_ALONE, ''));
    last = { group, hasFilms, hasSeries, isSeries: isMixed ? 'maybe' : hasSeries };
  }
  return last;
}
