/*
 * Supplies the titles that the workbench plays, as candidates, identities and finished requests.
 * All of them are built once, when the module loads, from paths that small builder functions join
 * to PARTNER. The builders are hoisted and may stand at the end, but PARTNER and EPISODES have to
 * stay above the constants that use them.
 */
import type { PlaybackEpisodeEntry } from '../../catalog/candidates/playback_episode_entry.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { Address } from '../../platform/address/address.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';

/** Where `npm run workbench` has the media of the stand-in partners. */
const PARTNER = 'http://127.0.0.1:47810';
/**
 * Numbers within season 1. The identities cover all six, while the entries of firstEpisode run
 * from 2 to 6.
 */
const EPISODES = [1, 2, 3, 4, 5, 6];

export const film: ContentSnapshot = {
  title: 'The Long Harbour',
  provider: 'workbench',
  mediaType: 'movie',
};
export const series: ContentSnapshot = { title: 'Salt Road', provider: 'tmdb', mediaType: 'tv' };

/** Six minutes each, like all films and episodes of the partners but one. */
export const filmCandidates = ['long_harbour', 'meadow'].map((name) =>
  candidate(`/movie/${name}.mkv`),
);

/** None of them is there any more. */
export const lostCandidates = ['long_harbour', 'meadow'].map((name) =>
  candidate(`/lost/${name}.mkv`),
);

/**
 * The spread comes first so that the episode kind and the list replace 'movie' and the empty list.
 * slice(1) leaves out episode 1, which this candidate plays itself.
 */
export const firstEpisode: StreamCandidate = {
  ...candidate('/series/salt_road_1.mkv'),
  mediaKind: 'episode',
  episodes: EPISODES.slice(1).map(episodeEntry),
};

export const episodeIdentities: readonly ContentIdentity[] = EPISODES.map((episodeNumber) => ({
  provider: series.provider,
  mediaType: 'episode',
  // As the film database of the partners knows it.
  contentId: 'tv:420024',
  seasonNumber: 1,
  episodeNumber,
}));

/**
 * The path doubles as the channel's id, and the bench uses that id as the key of a button, so no
 * path may appear twice here.
 */
export const channels: readonly LiveChannel[] = [
  channel('A channel', '/live/harbour.ts'),
  channel('A channel that ends', '/live/ending.ts'),
  channel('A channel that is not there', '/live/nothing.ts'),
];

export const filmRequest = PlaybackRequest.fromCandidate(candidate('/movie/long_harbour.mkv'));
/** 20 s, with sound and subtitles in French and English. */
export const subtitledFilmRequest = PlaybackRequest.fromCandidate(candidate('/movie/film.mkv'));
export const channelRequest = PlaybackRequest.forLiveChannel(
  channel('A channel', '/live/harbour.ts'),
  { userAgent: 'Workbench' },
);

/**
 * Fills in a whole candidate from its path, which serves as id, label and title at once:
 * '/movie/meadow.mkv' gets the source name 'Source of /movie/meadow.mkv'. Callers override what
 * differs.
 */
function candidate(path: string): StreamCandidate {
  return {
    id: path,
    sourceId: path,
    sourceName: `Source of ${path}`,
    label: path,
    url: addressOf(path),
    title: path,
    mediaKind: 'movie',
    protocol: 'progressive',
    headers: {},
    languages: new Set(),
    multiLanguage: false,
    matchKind: 'tmdbExact',
    languageSignal: 'neutral',
    episodes: [],
  };
}

/**
 * Takes only the stream fields from a candidate, so that its 'movie' kind and its language fields
 * do not come along.
 */
function episodeEntry(episodeNumber: number): PlaybackEpisodeEntry {
  const { id, title, sourceId, sourceName, url, headers, protocol } = candidate(
    `/series/salt_road_${episodeNumber}.mkv`,
  );
  const stream = { id, title, sourceId, sourceName, url, headers, protocol };
  return { ...stream, mediaKind: 'episode', seasonNumber: 1, episodeNumber };
}

function channel(name: string, path: string): LiveChannel {
  return {
    id: path,
    name,
    groupName: 'Workbench',
    streamUrl: addressOf(path),
    protocol: 'mpegTs',
    isAdult: false,
  };
}

function addressOf(path: string): Address {
  // A nullish result of parse becomes Address.empty, so callers get an Address in either case.
  return Address.parse(PARTNER + path) ?? Address.empty;
}
