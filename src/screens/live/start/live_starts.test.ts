/*
 * Checks how starts of live channels behave when they overlap, are refused, or are overtaken by a
 * film or a change of profile. The tests run the real start code on a fresh LiveStage, whose
 * leases are mocks that can be held open or made to fail. They judge the outcome by what is
 * playing, by the ordered steps and by the reported events.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { candidateOf } from '../../../catalog/candidates/testing/candidate_of.ts';
import { PlaybackConflictException } from '../../../core/errors/value_validation_errors.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { currentLiveChannelProvider } from '../../../live/channels/current_live_channel.ts';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';
import { playbackLauncherProvider } from '../../../player/launch/playback_launcher.tsx';
import { liveChannel, LiveStage } from '../testing/live_stage.ts';
import { startLiveChannelPlayback } from './live_starts.ts';

let stage: LiveStage;
beforeEach(() => {
  stage = new LiveStage();
});

const start = (name: string) =>
  startLiveChannelPlayback(stage.providers, { channel: liveChannel(name) });

test('of channels that two screens start at the same moment, the later one plays', async () => {
  const answer = stage.holdLease();
  const both = Promise.all([start('a'), start('b')]);
  answer();
  await both;
  expect(stage.playing).toEqual(['b', 'b']);
  // The held claim of a writes no step of its own, so the list opens with 'remember a'. Only then
  // does b get its turn: it finds a playing, releases it and claims as a switch.
  expect(stage.steps).toEqual(['remember a', 'release', 'switch b', 'remember b']);
});

test('a film that is chosen while a channel still gives way to another one is not pushed aside', async () => {
  await start('a');
  let giveWay = (): void => undefined;
  stage.leases.releaseMainPlayback.mockReturnValueOnce(
    new Promise((resolve) => void (giveWay = resolve)),
  );
  const channel = start('b');
  // By now b has passed its first check and hangs in the release, so the film has to be noticed by
  // the check that follows it.
  await vi.waitFor(() => expect(stage.leases.releaseMainPlayback).toHaveBeenCalled());
  // Nobody calls the answer, so the next claim to arrive stays open until the test ends.
  stage.holdLease();
  const content = { kind: instantKind, content: null };
  const router = new Router({ routes: [], errorPage: () => content });
  const page = { router, isMounted: () => true };
  void stage.providers.read(playbackLauncherProvider.notifier).launchMoviePlayback(page, {
    candidate: candidateOf('film'),
    contentId: '7',
    provider: 'tmdb',
    mediaInfo: { title: 'Film', provider: 'tmdb', mediaType: 'movie' },
  });
  giveWay();
  expect(await channel).toEqual({});
  await vi.waitFor(() =>
    expect(stage.leases.beginMainPlayback.mock.lastCall?.[0].kind).toBe('movie'),
  );
});

test('a refusal is told, and nothing is current or remembered', async () => {
  stage.leases.beginMainPlayback.mockRejectedValue(new PlaybackConflictException('Busy'));
  expect(await start('a')).toMatchObject({ error: { code: 'PLAYBACK_CONFLICT' } });
  expect(stage.playing).toEqual([undefined, undefined]);
  // Nothing played before, so there was nothing to release and no tracking to end.
  expect(stage.steps).toEqual([]);
  expect(stage.events).toEqual(['playback, fail, bootstrap:PLAYBACK_CONFLICT']);
});

test('what one profile was starting does not play for the next one', async () => {
  // The profile changes in the middle of a's claim. The check after the claim then gives the lease
  // back, which is the one 'release' below. b had noted the old profile too and drops out at its
  // first check, before it touches a lease.
  stage.leases.beginMainPlayback.mockImplementationOnce(async () => {
    stage.providers.read(selectedProfileIdProvider.notifier).select('ben');
    return true;
  });
  expect(await Promise.all([start('a'), start('b')])).toEqual([{}, {}]);
  expect(stage.playing).toEqual([undefined, undefined]);
  expect(stage.steps).toEqual(['release']);
  await start('c');
  expect(stage.playing).toEqual(['c', 'c']);
});

test('a lease that the backend does not take back keeps no channel from starting', async () => {
  await start('a');
  // b plays only if this rejection stays inside the release; if it reached startNow, its catch
  // would answer with an error.
  stage.leases.releaseMainPlayback.mockRejectedValue(new Error('INTERNAL_ERROR'));
  await start('b');
  expect(stage.playing).toEqual(['b', 'b']);
});

test('a channel that does not know its source plays from the one it is started with', async () => {
  const channel = { ...liveChannel('a'), sourceId: undefined };
  const { request } = await startLiveChannelPlayback(stage.providers, {
    channel,
    sourceId: 's2',
    sourceName: 'Two',
  });
  expect(request).toMatchObject({ sourceId: 's2', sourceName: 'Two', isLive: true });
  // The channel had no source, so publishing gives it 's2' as its own before it becomes the
  // current one.
  expect(stage.providers.read(currentLiveChannelProvider)?.channel.sourceId).toBe('s2');
});
