import { expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { PlaybackEpisodeEntry } from '../candidates/playback_episode_entry.ts';
import { PlaybackRequest } from './playback_request.ts';

const url = Address.parse('http://panel.test/series/1.mkv')!;
const series = { title: ' The Lamp ', provider: 'tmdb', mediaType: 'tv' };
const firstEpisode: ContentIdentity = {
  provider: 'tmdb',
  mediaType: 'episode',
  contentId: '7',
  seasonNumber: 1,
  episodeNumber: 1,
};

const entry = (episodeNumber: number | undefined): PlaybackEpisodeEntry => ({
  id: `row ${episodeNumber}`,
  title: 'LAMP S01',
  mediaKind: 'episode',
  sourceId: 'a',
  sourceName: 'A',
  headers: {},
  protocol: 'progressive',
  seasonNumber: 1,
  episodeNumber,
});

const request: PlaybackRequest = {
  url,
  title: 'LAMP S01 E01',
  isLive: false,
  protocol: 'progressive',
  headers: {},
  episodes: [entry(2), entry(undefined)],
  identity: firstEpisode,
  resumePosition: 5000,
  languageHint: 'fr',
  startHeld: true,
};

test('an episode hands its series on to the episodes that follow', () => {
  const placed = PlaybackRequest.withContext(request, {
    candidateId: 'row 1',
    identity: firstEpisode,
    mediaInfo: series,
  });
  expect(placed).toMatchObject({
    title: 'The Lamp',
    candidateId: 'row 1',
    resumePosition: 5000,
    languageHint: 'fr',
    startHeld: false,
  });
  expect(placed.episodes).toMatchObject([
    { mediaInfo: series, identity: { ...firstEpisode, episodeNumber: 2 } },
    { mediaInfo: series, identity: undefined },
  ]);
});

test.each([
  ['a film', { ...firstEpisode, mediaType: 'movie' }, { ...series, title: ' ' }],
  ['an episode of which nothing is known', firstEpisode, undefined],
  ['nobody', undefined, series],
])('the episodes stay as they are for %s', (_name, identity, mediaInfo) => {
  const placed = PlaybackRequest.withContext(request, { identity, mediaInfo });
  expect(placed.episodes).toBe(request.episodes);
  expect(placed.identity).toBe(identity);
  expect(placed.title).toBe(mediaInfo?.title.trim() || request.title);
});
