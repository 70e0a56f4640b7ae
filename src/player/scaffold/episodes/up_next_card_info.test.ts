/*
 * Checks what the card says of the next episode, from a listed one with all details down to
 * nothing known. Each row gives the known parts and the expected info; whatever a row leaves out
 * is passed as undefined.
 */
import { expect, test } from 'vitest';
import type { PlaybackEpisodeEntry } from '../../../catalog/candidates/playback_episode_entry.ts';
import { requestFor } from '../../testing/player_stage.ts';
import { upNextCardInfo } from './up_next_card_info.ts';

const series = { title: 'Harbour', provider: 'tmdb', mediaType: 'tv', backdrop: 'http://a/b.jpg' };
const next = requestFor('next', { mediaInfo: series });
const listed: PlaybackEpisodeEntry = {
  ...next,
  id: '2',
  mediaKind: 'episode',
  sourceId: 's1',
  sourceName: 'Films',
  seasonNumber: 1,
  episodeNumber: 2,
};
const request = requestFor('a.mkv', { episodes: [listed] });

// The blank title and the file address in the second row count as unknown, so the entry's own
// title and the series' backdrop step in. toEqual passes over undefined properties, so a label
// that comes out undefined need not be listed.
test.each([
  [
    { request, nextEpisodeInfo: { title: ' Tide ', stillUrl: ' http://a/still.jpg ' } },
    { label: 'S1 E2', title: 'Tide', imageUrl: 'http://a/still.jpg' },
  ],
  [
    { request, nextEpisodeInfo: { title: ' ', stillUrl: 'file:///still.jpg' } },
    { label: 'S1 E2', title: 'next', imageUrl: 'http://a/b.jpg' },
  ],
  [
    { request: requestFor('a.mkv'), nextRequest: { ...next, episodeTitle: 'Tide' } },
    { title: 'Tide', imageUrl: 'http://a/b.jpg' },
  ],
  [
    {
      request: requestFor('a.mkv', {
        episodes: [{ ...listed, title: 'EN - Harbour S01E02 Tide 720p' }],
      }),
    },
    { label: 'S1 E2', title: 'Tide', imageUrl: 'http://a/b.jpg' },
  ],
  [{ request: requestFor('a.mkv') }, {}],
])('what is known of the next episode is shown', (known, info) => {
  const nothing = { nextRequest: undefined, nextEpisodeInfo: undefined };
  expect(upNextCardInfo({ ...nothing, ...known })).toEqual(info);
});
