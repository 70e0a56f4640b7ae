import { channels, titles } from '../media/playlist.ts';

const FIRST_LIVE_ID = 101;
const FIRST_FILM_ID = 501;
const SERIES_ID = 901;

const groups = [...new Set(channels.map(({ group }) => group))];
const films = titles.filter(({ group }) => group === 'Films');
const episodes = titles.filter(({ group }) => group === 'Series');

/** Where each stream lies on the media server, by the id that the panel gives it. */
export const streamPaths: ReadonlyMap<string, string> = new Map([
  ...channels.map(({ path }, index) => [`${FIRST_LIVE_ID + index}`, path] as const),
  ...films.map(({ path }, index) => [`${FIRST_FILM_ID + index}`, path] as const),
  ...episodes.map(({ path }, index) => [`${SERIES_ID + 1 + index}`, path] as const),
]);

/** What a panel answers to each action: numbers as texts, texts as numbers, members that are missing. */
export const panelLists = {
  get_live_categories: groups.map((name, index) => ({
    category_id: index % 2 ? index + 1 : `${index + 1}`,
    category_name: name,
    parent_id: 0,
  })),
  get_live_streams: channels.map(({ name, group, guideId }, index) => ({
    num: index % 2 ? index + 1 : `${index + 1}`,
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
  get_vod_categories: [{ category_id: '1', category_name: 'Films EN' }],
  get_vod_streams: films.map(({ name }, index) => ({
    name,
    stream_id: FIRST_FILM_ID + index,
    category_id: 1,
    container_extension: 'mkv',
    tmdb: 0,
  })),
  get_series_categories: [{ category_id: '1', category_name: 'Series EN' }],
  get_series: [{ series_id: SERIES_ID, name: 'Salt Road', category_id: '1', releaseDate: '' }],
  get_series_info: {
    info: { name: 'Salt Road' },
    episodes: {
      1: episodes.map(({ name }, index) => ({
        id: `${SERIES_ID + 1 + index}`,
        episode_num: index + 1,
        title: name,
        container_extension: 'mkv',
        info: { video: { height: 360 } },
      })),
    },
  },
};
