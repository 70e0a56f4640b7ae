import { channels as playlistChannels, type PlaylistEntry } from '../media/playlist.ts';
import { films, saltRoad } from '../titles.ts';

const FIRST_LIVE_ID = 101;
const FIRST_FILM_ID = 501;
const SERIES_ID = 901;

export interface PanelChannel extends PlaylistEntry {
  readonly number: number;
}

/** With music that the playlist doesn't have, and a number of four digits. */
const channels: readonly PanelChannel[] = [
  ...playlistChannels.map((channel, index) => ({ ...channel, number: index + 1 })),
  { name: 'Brass Hour', group: 'Music', path: '/live/evening.ts?channel=3', number: 10 },
  { name: 'Fiddle and Reel', group: 'Music', path: '/live/harbour.ts?channel=4', number: 1053 },
];

/** Of another panel: its first category has the number of the other one's news. */
export const kidsChannels: readonly PanelChannel[] = [
  { name: 'Paper Kite', group: 'Kids', path: '/live/meadow.ts?channel=4', number: 1 },
  { name: 'Tin Boat', group: 'Kids', path: '/live/harbour.ts?channel=5', number: 2 },
  { name: 'Night Train', group: 'Sleep', path: '/live/evening.ts?channel=4', number: 3 },
];

/** Where each stream lies on the media server, by the id that the panel gives it. */
export function streamPathsOf(
  live: readonly PanelChannel[] = channels,
): ReadonlyMap<string, string> {
  return new Map<string, string>([
    ...live.map(({ path }, index) => [`${FIRST_LIVE_ID + index}`, path] as const),
    ...films.map(({ paths: [path = ''] }, index) => [`${FIRST_FILM_ID + index}`, path] as const),
    ...saltRoad.paths.map((path, index) => [`${SERIES_ID + 1 + index}`, path] as const),
  ]);
}

/** What a panel says of its channels: numbers as texts, texts as numbers, members that are missing. */
export function liveLists(live: readonly PanelChannel[]) {
  const groups = [...new Set(live.map(({ group }) => group))];
  return {
    get_live_categories: groups.map((name, index) => ({
      category_id: index % 2 ? index + 1 : `${index + 1}`,
      category_name: name,
      parent_id: 0,
    })),
    get_live_streams: live.map(({ name, group, guideId, number }, index) => ({
      num: index % 2 ? number : `${number}`,
      name: index % 3 ? name : `## ${name} ##`,
      stream_type: 'live',
      stream_id: index % 2 ? `${FIRST_LIVE_ID + index}` : FIRST_LIVE_ID + index,
      stream_icon: '',
      ...(index % 4 && { epg_channel_id: guideId }),
      category_id: `${groups.indexOf(group) + 1}`,
      tv_archive: index % 2,
      tv_archive_duration: '7',
      is_adult: '0',
    })),
  };
}

/** What a panel answers to each action. */
export const panelLists = {
  ...liveLists(channels),
  get_vod_categories: [{ category_id: '1', category_name: 'EN | Films' }],
  get_vod_streams: films.map(({ title, year, number }, index) => ({
    name: `${title} (${year})`,
    stream_id: FIRST_FILM_ID + index,
    category_id: 1,
    container_extension: 'mkv',
    tmdb: index % 2 ? number : `${number}`,
  })),
  get_series_categories: [{ category_id: '1', category_name: 'EN | Series' }],
  get_series: [
    {
      series_id: SERIES_ID,
      name: saltRoad.title,
      category_id: '1',
      releaseDate: '',
      tmdb: saltRoad.number,
    },
  ],
  get_series_info: {
    info: { name: saltRoad.title },
    episodes: {
      1: saltRoad.paths.map((_, index) => ({
        id: `${SERIES_ID + 1 + index}`,
        episode_num: index + 1,
        title: `${saltRoad.title} S01E0${index + 1}`,
        container_extension: 'mkv',
        info: { video: { height: 360 } },
      })),
    },
  },
};
