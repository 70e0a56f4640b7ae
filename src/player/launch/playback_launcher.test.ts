/*
 * Launches films and episodes through the real launcher and looks at what the router, the current
 * playback and the lease mock say afterwards. Most tests share one world, whose overrides read
 * `user` and `surface` from variables that a test sets before it launches. The last two use a sync
 * world instead, where the app's own leases talk to a backend. `launch` is the common way in, and
 * the request is read back from the router's `extra`.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import {
  type PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../account/leases/playback_lease_notifier.ts';
import { createSyncWorld } from '../../account/sync/testing/sync_world.ts';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { titleDetailsProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbMovieDetails } from '../../catalog/tmdb/tmdb_titles.ts';
import { analyticsServiceProvider } from '../../core/analytics/analytics_service.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { type UserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { replaceRow } from '../../core/storage/replace_row.ts';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import {
  asyncProvider,
  override,
  overrideFamily,
  overrideValue,
  provider,
} from '../../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import { progressRow } from '../../watch_state/playback_progress_record.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { watchStateDatabaseProvider } from '../../watch_state/watch_state_database.ts';
import { leavePlayback } from '../page/leave_playback.ts';
import { PlaybackLeaseHolder } from '../page/playback_lease_holder.ts';
import { playbackLauncherProvider } from './playback_launcher.tsx';

const film = {
  candidate: candidateOf('lamp'),
  contentId: '7',
  provider: 'tmdb',
  mediaInfo: { title: 'The Lamp', provider: 'tmdb', mediaType: 'movie', year: '2021' },
};

let world: SourcesWorld;
let router: Router;
/**
 * Tells whether the page that launches is still there. The launcher asks through a function, so a
 * test can change the answer halfway.
 */
let isMounted: boolean;
let surface: AppSurface;
let user: UserScope | undefined;
/**
 * Stands in for the lease notifier in the shared world, with just the two methods that the
 * launcher needs there.
 */
const leases = {
  beginMainPlayback: vi.fn<PlaybackLeaseNotifier['beginMainPlayback']>(),
  releaseMainPlayback: vi.fn<PlaybackLeaseNotifier['releaseMainPlayback']>(),
};

beforeEach(async () => {
  // Resetting also takes away the answers that an earlier test gave the mocks, so the granted
  // lease has to be set after it.
  vi.resetAllMocks();
  leases.beginMainPlayback.mockResolvedValue(true);
  // The overrides close over `user` and `surface`, which get their values further down. They are
  // read when somebody asks and not while the list is built.
  world = await createSourcesWorld([
    overrideValue(userScopeReaderProvider, async () => user),
    override(
      appSurfaceProvider,
      provider(() => surface),
    ),
    overrideFamily(titleDetailsProvider, () =>
      asyncProvider(() => ({ runtimeMinutes: 94 }) as TmdbMovieDetails),
    ),
    overrideValue(playbackLeaseProvider.notifier, leases as unknown as PlaybackLeaseNotifier),
  ]);
  user = { accountId: 'anna', profileId: 'kids' };
  router = smallRouter();
  isMounted = true;
  surface = 'desktop';
});

afterEach(async () => {
  world.providers.dispose();
  await world.end();
});

/**
 * Starts at `/home` with a single entry, so a player or a panel on top makes two.
 */
function smallRouter(): Router {
  const page = () => ({ kind: instantKind, content: null });
  return new Router({
    routes: ['/home', '/player'].map((path) => ({ path, page })),
    initialLocation: '/home',
    errorPage: page,
  });
}

const launch = (title = film): Promise<void> =>
  world.providers
    .read(playbackLauncherProvider.notifier)
    .launchMoviePlayback({ router, isMounted: () => isMounted }, title);

// Both cases store the same position of 120,000 ms. Just the completed one has to ignore it.
test.each([
  ['goes on where it was left', false, 120_000],
  ['begins anew when it was seen to its end', true, undefined],
])('a film %s', async (_name, completed, resumePosition) => {
  const record = progressOf('7', { positionMs: 120_000, completed });
  const row = progressRow(user!, record);
  const database = await world.providers.read(watchStateDatabaseProvider).open();
  // The row is written straight to the database, as if left by an earlier viewing, and must be
  // there before the launch looks for it.
  await database.batch([replaceRow('playback_progress', row)]);

  await launch();
  expect(router.state.path).toBe('/player');
  const request = PlaybackRequest.of(router.state.extra)!;
  expect(request).toMatchObject({ candidateId: 'lamp', identity: record.identity });
  expect(request.resumePosition).toBe(resumePosition);
  // The year is given as the text '2021' and comes out undefined, while a missing overview becomes
  // an empty text.
  expect(request.mediaInfo).toEqual({ ...film.mediaInfo, overview: '', year: undefined });
  // The very same object, not an equal copy.
  expect(world.providers.read(currentPlaybackProvider)).toBe(request);
});

test('a film goes on where it was left under another id, unless it has a place of its own', async () => {
  const begun = { ...film, placeElsewhere: 60_000 };
  // Nothing is stored for this film yet, so the 60,000 ms from elsewhere count.
  await launch(begun);
  expect(PlaybackRequest.of(router.state.extra)?.resumePosition).toBe(60_000);
  const database = await world.providers.read(watchStateDatabaseProvider).open();
  const row = progressRow(user!, progressOf('7', { positionMs: 120_000 }));
  await database.batch([replaceRow('playback_progress', row)]);
  await launch(begun);
  // Now there is a stored place under its own id, and it wins over the one from elsewhere that
  // `begun` still carries.
  expect(PlaybackRequest.of(router.state.extra)?.resumePosition).toBe(120_000);
});

test('a film from a page that stood open for hours plays from where its addon has it now', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  // The address that the addon gives now. The candidate was made without it, so it can reach the
  // request only through a new question to the server.
  const streams = [{ title: 'lamp', url: 'http://films.test/lamp.mkv?fresh' }];
  server.serve('/stream/movie/tt7.json', jsonAnswer({ streams }));
  const addon = sourceOf('s1', { type: 'stremio', configValues: { baseUrl: server.origin } });
  // The source has to be saved under the same id as `sourceId` in the origin, or the launcher
  // couldn't tell which addon to ask.
  await world.providers.read(sourcesRepositoryProvider).upsertSource(addon);
  const origin = {
    sourceId: 's1',
    type: 'movie',
    titleId: 'tt7',
    title: 'Lamp',
    name: 'lamp|||||0',
    at: 0,
  } as const;
  await launch({ ...film, candidate: candidateOf('lamp', { origin }) });
  expect(String(PlaybackRequest.of(router.state.extra)?.url)).toBe(streams[0]!.url);
});

test('a player knows how long a film is whose page was open, and waits for nobody to tell it', async () => {
  const runningTime = () => PlaybackRequest.of(router.state.extra)?.runningTime;
  await launch();
  // The details haven't been loaded yet, and the launch goes ahead without them.
  expect(runningTime()).toBeUndefined();
  // Does what an open details page would: once this is awaited, the running time is at hand.
  await world.providers.read(titleDetailsProvider({ id: '7', idProvider: 'tmdb' }).future);
  await launch();
  // 94 minutes are 5,640,000 ms.
  expect(runningTime()).toBe(94 * 60_000);
  user = undefined;
  const page = { router, isMounted: () => true };
  // It has the same content id as the film, whose 94 minutes must not be taken for the length of
  // an episode.
  const episode = { ...film, seasonNumber: 1, episodeNumber: 1 };
  await world.providers
    .read(playbackLauncherProvider.notifier)
    .launchEpisodePlayback(page, episode);
  expect(runningTime()).toBeUndefined();
});

test('without a profile nothing is remembered of a film, but it plays', async () => {
  user = undefined;
  await launch();
  // No profile means no identity under which a place could be kept.
  expect(PlaybackRequest.of(router.state.extra)?.identity).toBeUndefined();
});

test('a phone that can not give a film its whole screen plays it all the same', async () => {
  surface = 'mobile';
  const { window } = world.providers.read(hostProvider);
  const fill = vi.spyOn(window, 'setFullScreen').mockRejectedValue(new Error('Refused'));
  await launch();
  // Without this check the test would also pass if the whole screen were never asked for.
  await vi.waitFor(() => expect(fill).toHaveBeenCalled());
  expect(router.state.path).toBe('/player');
});

test('two quick presses open one player', async () => {
  // Neither launch is awaited before the other begins, so the second meets the first one still
  // under way.
  await Promise.all([launch(), launch()]);
  expect(leases.beginMainPlayback).toHaveBeenCalledOnce();
  // One step back leads home, which shows that no second player lies beneath the first.
  router.pop();
  expect(router.state.path).toBe('/home');
});

test('who left meanwhile gives the lease back, and sees no player', async () => {
  // The page goes away while the lease is being asked for, and the lease is granted all the same.
  // That leaves the launcher with one that it has to return.
  leases.beginMainPlayback.mockImplementation(async () => {
    isMounted = false;
    return true;
  });
  await launch();
  expect(leases.releaseMainPlayback).toHaveBeenCalledOnce();
  expect(router.state.path).toBe('/home');
  expect(world.providers.read(currentPlaybackProvider)).toBeUndefined();
});

test('a film that is chosen while another one still waits for its lease plays at once', async () => {
  // Holds the open answers in the order of the questions, so that the test can settle them in
  // another order.
  const answers: ((isNewest: boolean) => void)[] = [];
  leases.beginMainPlayback.mockImplementation(
    () => new Promise((resolve) => void answers.push(resolve)),
  );
  const first = launch();
  // The first launch must already be waiting here, or `answers[0]` might belong to the second.
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const second = launch({ ...film, candidate: candidateOf('harbour'), contentId: '8' });
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The newer launch is answered first and doesn't wait for the older one.
  answers[1]?.(true);
  await second;
  // The older one then learns that it isn't the newest, and must neither replace the player nor
  // open another.
  answers[0]?.(false);
  await first;
  expect(world.providers.read(currentPlaybackProvider)?.candidateId).toBe('harbour');
  expect(router.entries).toHaveLength(2);
  // A launch that was answered with false has no lease to give back.
  expect(leases.releaseMainPlayback).not.toHaveBeenCalled();
});

test('while another device plays, a panel says so in place of the player', async () => {
  leases.beginMainPlayback.mockRejectedValue(new PlaybackConflictException('Busy'));
  await launch();
  expect(router.state.path).toBe('/home');
  expect(world.providers.read(currentPlaybackProvider)).toBeUndefined();
  // Home and the panel above it; the path still names the page below.
  expect(router.entries).toHaveLength(2);
  await launch();
  // The failed launch no longer counts as under way, so another press asks for the lease again.
  expect(leases.beginMainPlayback).toHaveBeenCalledTimes(2);
});

test('an account for one device plays on the other one once the first has left', async () => {
  const account = await createSyncWorld();
  // The limit is set before the devices start, so both run under it from the beginning.
  account.backend.account.settings.limit_playback_to_one_device_at_a_time = true;
  const devices = [await account.startDevice(), await account.startDevice()];
  // Each device gets a router of its own, which keeps their paths apart.
  const [tv, phone] = devices.map(({ app }) => {
    const own = smallRouter();
    const page = { router: own, isMounted: () => true };
    return {
      play: () => app.read(playbackLauncherProvider.notifier).launchMoviePlayback(page, film),
      leave: () => leavePlayback(app),
      path: () => own.state.path,
    };
  });
  await tv?.play();
  // The television holds the lease by now, so the phone stays where it is.
  await phone?.play();
  expect([tv?.path(), phone?.path()]).toEqual(['/player', '/home']);
  tv?.leave();
  // Leaving isn't awaited, so the phone has to hold off until the backend has received the stop.
  // If it asked earlier, it could still be refused.
  await vi.waitFor(() =>
    expect(account.backend.server.requestsTo(/\/lease\/.+\/stop$/)).toHaveLength(1),
  );
  await phone?.play();
  expect(phone?.path()).toBe('/player');
  await account.end();
});

test('a film that is played again after its end is no other one for the statistics', async () => {
  const account = await createSyncWorld();
  const { app } = await account.startDevice();
  // Spied on before the launch, so that the first start is recorded too.
  const trackEvent = vi.spyOn(app.read(analyticsServiceProvider), 'trackEvent');
  const setPlaying = (isPlaying: boolean): void =>
    app.read(playbackLeaseProvider.notifier).setPlaying(isPlaying);
  const page = { router, isMounted: () => true };
  await app.read(playbackLauncherProvider.notifier).launchMoviePlayback(page, film);
  setPlaying(true);
  // Stands for the player page at the end of the film: it rests, then moves to the same request as
  // before.
  const player = new PlaybackLeaseHolder(app);
  player.rest();
  await player.move(PlaybackRequest.of(router.state.extra)!);
  setPlaying(true);
  const told = trackEvent.mock.calls.map(([{ action }]) => action);
  // Other events are left out of the comparison. A second 'start' or a 'switch' would mean that
  // the replay was counted as another film.
  expect(told.filter((action) => action === 'start' || action === 'switch')).toEqual(['start']);
  await account.end();
});
