/*
 * Plays through the lease notifier on one or two devices that share a backend, and checks who may
 * play, what the server is asked and what the statistics hear. Beginning, heartbeat and release
 * are called as a player would call them, while delayed or failing answers bring about the races.
 * Results are read from three places: the active source map, the notifier's own state and the
 * number of requests per path.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { analyticsServiceProvider } from '../../core/analytics/analytics_service.ts';
import { playbackAnalyticsTrackerProvider } from '../../core/analytics/playback_analytics_tracker_provider.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import { liveChannelFailureProvider } from '../../live/channels/live_channel_failure.ts';
import { Address } from '../../platform/address/address.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from '../sync/testing/sync_world.ts';
import { playbackLeaseProvider } from './playback_lease_notifier.ts';

const START = '/v1/playback/lease/start';
const film = { kind: 'movie', sourceId: 's1' };

let world: SyncWorld;
let tv: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
  tv = await world.startDevice();
});
afterEach(() => world.end());

const leasesOf = ({ app }: SyncDevice) => app.read(playbackLeaseProvider.notifier);
/**
 * The source that counts as playing on a device. It is set only once a playback may begin, so
 * undefined also means still waiting or refused.
 */
const playingOn = ({ app }: SyncDevice) => app.read(activeSourceMapProvider).get('playerMain');
const requestsTo = (path: RegExp | string) => world.backend.server.requestsTo(path).length;

test('an account for one device plays on one, and others are told which', async () => {
  world.backend.account.settings.limit_playback_to_one_device_at_a_time = true;
  const phone = await world.startDevice();
  await leasesOf(tv).beginMainPlayback(film);
  // Beginning again on the device that already plays isn't a conflict; only the phone is refused.
  await leasesOf(tv).beginMainPlayback(film);
  await expect(leasesOf(phone).beginMainPlayback(film)).rejects.toMatchObject({
    name: 'PlaybackConflictException',
    device: 'Orvy TV',
    profile: 'Anna',
  });
  expect([playingOn(tv), playingOn(phone)]).toEqual(['s1', undefined]);
  // A refused playback never reaches the tracker, so no time is counted for it.
  expect(phone.app.read(playbackAnalyticsTrackerProvider).tracking).toBe(false);

  await leasesOf(tv).releaseMainPlayback();
  await leasesOf(phone).beginMainPlayback(film);
  expect([playingOn(tv), playingOn(phone)]).toEqual([undefined, 's1']);
});

test('a backend that is silent for 8 s keeps nobody from watching, and is sought again', async () => {
  const { server } = world.backend;
  // Far longer than the 8000 ms that a start is waited for, so the limit ends the wait and not the
  // answer.
  server.disturb(START, { delayMs: 60_000 });
  const begun = leasesOf(tv).beginMainPlayback(film);
  await vi.waitFor(() => expect(requestsTo(START)).toBe(1));
  // One millisecond short of the limit nothing may play yet; the next one makes 8000 and lets the
  // film begin without a lease.
  await tv.core.time.pass(7999);
  expect(playingOn(tv)).toBeUndefined();
  await tv.core.time.pass(1);
  await begun;
  expect(playingOn(tv)).toBe('s1');
  // The timeout counts as a server that is away, which marks the session offline.
  expect(tv.app.read(accountSessionProvider).value?.offline).toBe(true);

  const refreshes = requestsTo('/v1/auth/refresh');
  // With the server known to be lost, this begins at once and asks for no lease: the count of
  // starts stays at 1 below.
  await leasesOf(tv).beginMainPlayback(film);
  await tv.core.time.pass(5000);
  await vi.waitFor(() => expect(requestsTo('/v1/auth/refresh')).toBe(refreshes + 1));
  expect(requestsTo(START)).toBe(1);
});

test('of a row of failing heartbeats the first is told; a lease that is unknown needs none', async () => {
  const { server } = world.backend;
  const beat = () => leasesOf(tv).heartbeatMainLease();
  // Nothing has begun, so there is no lease, and this returns without a request.
  await beat();
  await leasesOf(tv).beginMainPlayback(film);
  const error = { code: 'INTERNAL_ERROR', message: 'Oops' };
  // The second round shows that a heartbeat that succeeds ends the row: the next failure is thrown
  // again.
  for (let round = 0; round < 2; round++) {
    const body = JSON.stringify({ error });
    const repair = server.disturb(/heartbeat$/, { answer: { status: 500, body } });
    await expect(beat()).rejects.toThrow('Oops');
    // Fails as well, but silently, as the row was already told.
    await beat();
    repair();
    await beat();
  }
  // Begins anew, so that there is surely a lease for the backend to disown.
  await leasesOf(tv).beginMainPlayback(film);
  server.disturb(/heartbeat$/, {
    answer: { status: 404, body: JSON.stringify({ error: { ...error, code: 'NOT_FOUND' } }) },
  });
  const asked = requestsTo(/heartbeat$/);
  // NOT_FOUND makes the notifier forget the lease without throwing. The second call then has
  // nothing to keep and sends nothing, hence one more request and not two.
  await beat();
  await beat();
  expect(requestsTo(/heartbeat$/)).toBe(asked + 1);
});

test('a lease that is given back late takes no newer one along', async () => {
  await leasesOf(tv).beginMainPlayback(film);
  world.backend.server.disturb(/stop$/, { delayMs: 200, times: 1 });
  // Not awaited: the release drops lease and source before it waits for the server, so the next
  // playback can begin while the stop is still under way.
  const left = leasesOf(tv).releaseMainPlayback();
  await leasesOf(tv).beginMainPlayback({ ...film, sourceId: 's2' });
  await left;
  // The release ends after s2 has begun, and must clear neither its source nor its lease. The
  // heartbeat that follows reaches the server only if that lease is still held.
  expect(playingOn(tv)).toBe('s2');
  await leasesOf(tv).heartbeatMainLease();
  expect(requestsTo(/heartbeat$/)).toBe(1);
});

test('a lease that comes too late is given back, and what plays keeps one', async () => {
  world.backend.account.settings.limit_playback_to_one_device_at_a_time = true;
  const phone = await world.startDevice();
  // Only the first start is slow; the second one overtakes it.
  world.backend.server.disturb(START, { delayMs: 300, times: 1 });
  const late = leasesOf(tv).beginMainPlayback(film);
  await vi.waitFor(() => expect(requestsTo(START)).toBe(1));
  await expect(leasesOf(tv).beginMainPlayback({ ...film, sourceId: 's2' })).resolves.toBe(true);
  // False and no error: the film was replaced by s2 meanwhile and must not play.
  await expect(late).resolves.toBe(false);
  // The stop is the last step for a late lease. As its arrival ended the one held for s2, a new
  // lease for s2 is asked for before that.
  await vi.waitFor(() => expect(requestsTo(/stop$/)).toBe(1));
  expect(playingOn(tv)).toBe('s2');
  // The phone is refused only if the backend still knows a lease of the TV, so this proves that
  // giving the late one back left s2 covered.
  await expect(leasesOf(phone).beginMainPlayback(film)).rejects.toThrow('Another device');
  await leasesOf(tv).heartbeatMainLease();
  expect(tv.app.read(playbackLeaseProvider).size).toBe(1);

  // Had any lease of the TV been left over, the phone would still be refused after this.
  await leasesOf(tv).releaseMainPlayback();
  await expect(leasesOf(phone).beginMainPlayback(film)).resolves.toBe(true);
});

test('a guest plays without a lease, and a sign-out ends the leases', async () => {
  await leasesOf(tv).beginMainPlayback(film);
  await tv.app.read(accountSessionProvider.notifier).signOut();
  expect([playingOn(tv), tv.app.read(playbackLeaseProvider).size]).toEqual([undefined, 0]);
  // Signed out, the film plays and is noted as playing, but the count of starts stays at the 1
  // from before the sign-out.
  await leasesOf(tv).beginMainPlayback(film);
  expect([playingOn(tv), requestsTo(START)]).toEqual(['s1', 1]);
});

test('the statistics hear what really plays, and which channel fails', async () => {
  const { app } = tv;
  // The type `xtream` is what the event names below begin with; the list has to be reloaded for
  // the lookup to find the source.
  await app.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1', { type: 'xtream' }));
  await app.read(sourcesNotifierProvider.notifier).reloadList();
  const trackEvent = vi.spyOn(app.read(analyticsServiceProvider), 'trackEvent');
  const leases = leasesOf(tv);
  const channel = {
    id: 'c1',
    name: 'One',
    groupName: '',
    isAdult: false,
    protocol: 'mpegTs',
  } as const;
  const request: PlaybackRequest = {
    url: Address.parse('http://panel.test/1.ts')!,
    title: 'One',
    isLive: true,
    protocol: 'mpegTs',
    headers: {},
    episodes: [],
    sourceId: 's1',
    startHeld: false,
  };
  // Failures are marked on, and cleared from, the channel selected here; the playback request
  // itself carries no channel id.
  app.read(currentLiveChannelProvider.notifier).select({ ...channel, streamUrl: request.url });

  await leases.beginMainPlayback({ kind: 'live', sourceId: 's1', contentKey: 'one', detail: 'tv' });
  // Reported before anything played, so the failure comes first in the list of events although the
  // playback was begun earlier.
  leases.reportFailure(request, 'unsupportedFormat');
  expect(app.read(liveChannelFailureProvider)).toBe('c1');
  // Only now does the start count, and the mark on the channel goes, since it evidently plays.
  leases.setPlaying(true);
  expect(app.read(liveChannelFailureProvider)).toBeUndefined();
  // Carries no detail, so its event is named `xtream:live` without the `:tv`.
  leases.switchLiveChannel('s1', 'two');
  leases.setPlaying(true);
  // Begun without `switching`, so it counts as a new start and not as a switch. It names no
  // source, which gives `unknown:movie`.
  await leases.beginMainPlayback({ kind: 'movie', contentKey: 'three' });
  leases.setPlaying(true);

  const told = trackEvent.mock.calls.map(
    ([{ category, action, name }]) => `${category} ${action} ${name}`,
  );
  // Events of other categories are left out, as this is about those of playback and their order.
  expect(told.filter((event) => event.startsWith('playback'))).toEqual([
    'playback fail xtream:live:unsupported',
    'playback start xtream:live:tv',
    'playback switch xtream:live',
    'playback start unknown:movie',
  ]);
});
