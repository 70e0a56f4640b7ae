/*
 * Keeps channels, films and episodes as entries and writes them all out as one M3U text. Entries
 * hold bare paths; the origin is put in front only when the text is made, so they don't depend on
 * a server's port.
 */
import { films, saltRoad } from '../titles.ts';

export interface PlaylistEntry {
  readonly name: string;
  readonly group: string;
  /** Path on the media server. */
  readonly path: string;
  readonly guideId?: string;
}

/**
 * The order counts: guide ids come from the position, from channel1.example to channel9.example,
 * and the panel numbers its channels and streams by it too. Add new ones at the end, or the later
 * ones shift.
 */
export const channels: readonly PlaylistEntry[] = [
  { name: 'Harbour News', group: 'News', path: '/live/harbour.ts' },
  { name: 'Morning Quay', group: 'News', path: '/live/harbour.ts?channel=2' },
  { name: 'Canal Rivage', group: 'Infos', path: '/live/harbour.ts?channel=3' },
  { name: 'Meadow One', group: 'Nature', path: '/live/meadow.ts' },
  { name: 'Forêt Bleue', group: 'Nature', path: '/live/meadow.ts?channel=2' },
  { name: 'Ninth Lane Sports', group: 'Sports', path: '/live/meadow.ts?channel=3' },
  { name: 'Evening Cinema', group: 'Cinema', path: '/live/evening.ts' },
  { name: 'Ciné Lanterne', group: 'Cinema', path: '/live/evening.ts?channel=2' },
  { name: 'Tin Whistle Music', group: 'Music', path: '/hls/hls.m3u8' },
].map((channel, index) => ({ ...channel, guideId: `channel${index + 1}.example` }));

export const titles: readonly PlaylistEntry[] = [
  ...films.map(({ title, year, paths: [path = ''] }) => ({
    name: `${title} (${year})`,
    group: 'Films',
    path,
  })),
  ...saltRoad.paths.map((path, index) => ({
    name: `${saltRoad.title} S01E0${index + 1}`,
    group: 'Series',
    path,
  })),
];

export function playlistText(origin: string): string {
  // Each entry gives two lines, its description and then its address. Films and episodes have no
  // guide id and get an empty one.
  const lines = [...channels, ...titles].flatMap(({ name, group, path, guideId = '' }) => [
    `#EXTINF:-1 tvg-id="${guideId}" tvg-name="${name}" tvg-logo="${origin}${logoPath(name)}" group-title="${group}",${name}`,
    origin + path,
  ]);
  return ['#EXTM3U', ...lines, ''].join('\n');
}

function logoPath(name: string): string {
  return `/logo/${encodeURIComponent(name)}.svg`;
}
