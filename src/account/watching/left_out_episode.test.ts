/*
 * Checks which episode waits when a source skips one. Source s1 lists episodes 1 and 3, and s2 may
 * have the second. Each test ends episode 1, by playing it or by marking it, and then reads what
 * is in progress. The later two cover a search for the missing episode that comes too late: its
 * find must not push back somebody who has moved on.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { saltRoad } from '../../../test/world/titles.ts';
import { awaitCompleteCandidates } from '../../catalog/discovery/await_complete_candidates.ts';
import { episodeCandidatesProvider } from '../../catalog/discovery/episode_candidates.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { createStreamsWorld, type StreamsWorld } from '../../catalog/testing/streams_world.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { markWatchedAndAdvanceProvider } from './mark_watched_and_advance.ts';
import { playbackProgressRecorderProvider } from './playback_progress_recorder.ts';

/**
 * Repositories get this scope from the override below, so no sign-in is needed.
 */
const anna = { accountId: 'anna', profileId: 'kids' };
const MINUTE = 60_000;
/**
 * What the identities of all episodes share; a test adds the episode number.
 */
const season = {
  provider: 'tmdb',
  mediaType: 'episode',
  contentId: `tv:${saltRoad.number}`,
  seasonNumber: 1,
};

let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld([overrideValue(userScopeReaderProvider, async () => anna)]);
});
afterEach(() => world.end());

/** The first episode, from a source that lists the third one next. */
async function firstEpisode(): Promise<PlaybackRequest> {
  await world.addTitles('s1', ['Salt Road S01E01', 'Salt Road S01E03']);
  const streams = episodeCandidatesProvider({
    seriesContentId: season.contentId,
    seriesTitle: saltRoad.title,
    seasonNumber: 1,
    episodeNumber: 1,
    episodeTitle: '',
  });
  const found = await awaitCompleteCandidates(world.providers, streams, 8000);
  const candidate = found!.candidates[0]!;
  return PlaybackRequest.withContext(PlaybackRequest.fromCandidate(candidate), {
    identity: { ...season, episodeNumber: 1 },
    candidateId: candidate.id,
    mediaInfo: { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' },
  });
}

/**
 * 44 of 45 minutes is the end of an episode and 5 is not. `completed` stays false, so the recorder
 * has to tell by the position.
 */
const watch = (request: PlaybackRequest, minutes: number) =>
  world.providers.read(playbackProgressRecorderProvider).record(request, {
    position: minutes * MINUTE,
    duration: 45 * MINUTE,
    completed: false,
    rewound: false,
  });

/**
 * Number and source of each episode in progress, which shows both where the viewer goes on and
 * from where it would play.
 */
const waiting = async () =>
  (await world.providers.read(playbackProgressRepositoryProvider).listInProgress()).map(
    ({ identity, lastSourceId }) => [identity.episodeNumber, lastSourceId],
  );

// In the first row s2 fills the gap, so 2 waits from s2. In the second s2 has just the fourth, so
// the viewer goes on with 3 from s1.
test.each([
  ['another source has it', ['EN - Salt Road S01E02'], [2, 's2']],
  ['no source has it', ['EN - Salt Road S01E04'], [3, 's1']],
])('behind a gap in what a source lists waits the next episode: %s', async (_, others, next) => {
  await world.addTitles('s2', others);
  await watch(await firstEpisode(), 44);
  expect(await waiting()).toEqual([next]);
});

test('whoever has gone on meanwhile stays there', async () => {
  await world.addTitles('s2', ['EN - Salt Road S01E02']);
  const first = await firstEpisode();
  // Not awaited yet: the search for the second episode should still be under way when the third is
  // played.
  const end = watch(first, 44);
  // Keeps the candidate of the first episode, which is why s1 is expected as its source.
  const third = { ...first, identity: { ...season, episodeNumber: 3 }, episodes: [] };
  await watch(third, 5);
  // Waits for the late search to finish, as a check before that would pass without proving
  // anything.
  await end;
  expect(await waiting()).toEqual([[3, 's1']]);
});

test('whoever has seen the episode in the gap before it was found goes on behind it', async () => {
  const marker = world.providers.read(markWatchedAndAdvanceProvider);
  const snapshot = { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' };
  const [first, second, third] = [1, 2, 3].map((episodeNumber) => ({
    identity: { ...season, episodeNumber },
    snapshot,
  }));
  // With the third as its hint the first leaves 3 waiting. Then the second is marked as seen, and
  // only after that is it offered as the find for the gap. It must not come back, so 3 stays,
  // without a source because nothing was played.
  await marker.call({ ...first!, hint: third! });
  await marker.call(second!);
  await marker.insertNext(second!, third!, anna);
  expect(await waiting()).toEqual([[3, undefined]]);
});
