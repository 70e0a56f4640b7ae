/*
 * Starts an app with a clock moved by hand and a measurement server that records requests, then
 * checks the queries of the hits it got. The cases cover consent, failed hits, the life of the
 * visitor id, the account dimension and the events sent by helpers. Each test has to call start
 * first, as the cleanup closes the app it made.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { provider } from '../../platform/providers/providers.ts';
import { apiClientProvider } from '../backend/api_client_provider.ts';
import { OrvyApiException } from '../backend/orvy_api_exception.ts';
import { AppRuntimeInfo } from '../environment/app_runtime_info.ts';
import { PlaybackConflictException } from '../errors/value_validation_errors.ts';
import { sessionOf } from '../session/testing/session_of.ts';
import { keyValueStoreProvider } from '../storage/key_value_store.ts';
import { AnalyticsEvent } from './analytics_event.ts';
import { analyticsServiceProvider } from './analytics_service.ts';
import { accountDimensionProvider } from './audience_dimensions.ts';
import { playbackAnalyticsTrackerProvider } from './playback_analytics_tracker_provider.ts';
import { recordFirstPlay } from './record_first_play.ts';
import {
  type MeasuredApp,
  type MeasuredAppOptions,
  startMeasuredApp,
} from './testing/measured_app.ts';
import { trackBootstrapPlaybackFailure } from './track_bootstrap_playback_failure.ts';

const DAY_S = 24 * 60 * 60;

let app: MeasuredApp;

beforeEach(() => {
  // These values are global and appear in the expected address of a hit, so they are fixed here
  // and taken back after each test.
  Object.assign(AppRuntimeInfo, {
    version: '1.2.3',
    platformName: 'linux',
    userAgent: 'Orvy/1.2.3+1 (linux)',
  });
});

afterEach(async () => {
  Object.assign(AppRuntimeInfo, {
    version: undefined,
    platformName: undefined,
    userAgent: undefined,
  });
  await app.close();
});

async function start(options?: MeasuredAppOptions): Promise<void> {
  app = await startMeasuredApp(options);
}

function track(event: AnalyticsEvent): void {
  app.providers.read(analyticsServiceProvider).trackEvent(event);
}

/**
 * Plays through the real playback tracker; the time that passes between setPlaying and end is what
 * gets measured.
 */
function watchFor(seconds: number): void {
  const tracker = app.providers.read(playbackAnalyticsTrackerProvider);
  tracker.start({ label: 'xtream:live' });
  tracker.setPlaying(true);
  app.pass(seconds);
  tracker.end();
}

test('a guest who watched for 90 s is one hit of two minutes', async () => {
  await start();
  watchFor(90);
  expect(await app.hits()).toHaveLength(1);
  expect(app.measurement.requests[0]).toMatchObject({ method: 'GET' });
  // The 90 s are told as e_v=2. The visitor id is random and can only be matched by its form,
  // while rand is the clock's starting time plus the 90 s, in microseconds.
  expect(app.measurement.requests[0]?.target).toMatch(
    new RegExp(
      '^/matomo\\.php\\?idsite=1&rec=1&apiv=1&e_c=playback&e_a=stop&e_n=xtream%3Alive&e_v=2' +
        '&_id=[0-9a-f]{16}&dimension2=Linux&dimension4=1\\.2\\.3&dimension6=invit%C3%A9' +
        '&rand=1798142490000000&ua=Orvy%2F1\\.2\\.3%2B1\\+%28linux%29$',
    ),
  );
});

// A heartbeat follows each playback. After 59 s it is the only hit; without consent even the
// heartbeat stays away.
test.each<[string, number, MeasuredAppOptions, string[]]>([
  ['for less than a minute is no event', 59, {}, ['ping']],
  ['without accepted terms sends nothing at all', 90, { legalAccepted: false }, []],
  ['with measurement switched off sends nothing at all', 90, { audienceMeasurement: false }, []],
])('watching %s', async (_, seconds, options, expected) => {
  await start(options);
  watchFor(seconds);
  app.providers.read(analyticsServiceProvider).heartbeat();
  const sent = await app.hits();
  // A hit without an action is named by its ping parameter. One with neither would give false and
  // fail the comparison.
  expect(sent.map((query) => query.get('e_a') ?? (query.has('ping') && 'ping'))).toEqual(expected);
});

test('a hit that fails is neither repeated nor missed', async () => {
  await start();
  app.measurement.disturb('/matomo.php', { hangUp: true, times: 1 });
  track(new AnalyticsEvent('source', 'add_ok', 'm3u'));
  // trackEvent gives nothing to wait for, so the test waits until the broken hit has reached the
  // server.
  await vi.waitUntil(() => app.measurement.requests.length === 1);
  // A single name shows that the hit was not sent a second time.
  expect((await app.hits()).map((query) => query.get('e_n'))).toEqual(['m3u']);
});

describe('the visitor id', () => {
  const id = '0123456789abcdef';

  test('is shared by hits that leave together, and kept for 395 days', async () => {
    await start();
    // The hits pile up over the test, so the size of the set tells how many ids were used since
    // its start.
    const idsNow = async () => new Set((await app.hits()).map((query) => query.get('_id')));
    // Neither call waits for the other, yet both must end up with the same new id.
    track(new AnalyticsEvent('a', 'b'));
    track(new AnalyticsEvent('a', 'b'));
    expect((await idsNow()).size).toBe(1);
    app.pass(394 * DAY_S);
    track(new AnalyticsEvent('a', 'b'));
    expect((await idsNow()).size).toBe(1);
    // This makes it 395 days. The id was still good at 394, so reaching the limit is enough to
    // replace it.
    app.pass(DAY_S);
    track(new AnalyticsEvent('a', 'b'));
    expect((await idsNow()).size).toBe(2);
  });

  // An id is used again only in lower case and with a readable creation time that isn't in the
  // future. The first row was made less than a second before the clock's present time, the third
  // lies one second after it.
  test.each([
    [id, '2026-12-24T19:59:59.123456Z', true],
    [id.toUpperCase(), '2026-12-24T19:59:59Z', false],
    [id, '2026-12-24T20:00:01Z', false],
    [id, 'device 12', false],
  ])('%s of %s is used again: %s', async (stored, createdAt, isKept) => {
    await start();
    const store = app.providers.read(keyValueStoreProvider);
    // Written before the first hit, which is when the stored id is looked at.
    await store.writeStoredString('analytics.visitorId', stored);
    await store.writeStoredString('analytics.visitorIdCreatedAt', createdAt);
    track(new AnalyticsEvent('a', 'b'));
    const [hit] = await app.hits();
    expect(hit?.get('_id')).toMatch(/^[0-9a-f]{16}$/);
    expect(hit?.get('_id') === stored).toBe(isKept);
    expect(await store.readStoredString('analytics.visitorId')).toBe(hit?.get('_id'));
    // A kept id keeps its creation time too, so use doesn't prolong its life. A replaced one is
    // stored with the present time.
    expect(await store.readStoredString('analytics.visitorIdCreatedAt')).toBe(
      isKept ? createdAt : '2026-12-24T20:00:00.000Z',
    );
  });
});

describe('the account in a hit', () => {
  const session = sessionOf('anna');

  // Three or more devices share one value, so 5 becomes "3+". With 0 the parameter is missing,
  // which get tells as null.
  test.each([
    [5, '3+'],
    [2, '2'],
    [0, null],
  ])('with %i recent devices is %s', async (recentDeviceCount, expected) => {
    await start({ session, bootstrap: { user: session.user, recentDeviceCount } });
    track(new AnalyticsEvent('a', 'b'));
    const [hit] = await app.hits();
    expect(hit?.get('dimension6')).toBe(expected);
  });

  test('is left out while it is offline', async () => {
    // The same two devices would give "2" online.
    await start({
      session: { ...session, offline: true },
      bootstrap: { user: session.user, recentDeviceCount: 2 },
    });
    track(new AnalyticsEvent('a', 'b'));
    const [hit] = await app.hits();
    expect(hit?.has('dimension6')).toBe(false);
  });

  test('is counted from its devices when the backend does not count them', async () => {
    await start({ session });
    // Two count: "tv" once despite its two entries, and "phone", seen 29.5 days ago. "old" was
    // seen 30.5 days ago and is out, as are the entry without a date and the one that is no
    // object.
    const devices = [
      { device_id: 'tv', last_seen_at: '2026-12-24T08:00:00Z' },
      { device_id: 'tv', last_seen_at: '2026-12-20T08:00:00Z' },
      { device_id: 'phone', last_seen_at: '2026-11-25T08:00:00Z' },
      { device_id: 'old', last_seen_at: '2026-11-24T08:00:00Z' },
      { device_id: 'undated' },
      'damaged',
    ];
    app.world.backend.server.disturb('/v1/sync/devices', { answer: jsonAnswer({ devices }) });
    await app.world.signIn(app.providers.read(apiClientProvider));

    // Reading the service makes it listen to the account dimension, which gets the devices
    // counted. The hit has to wait for the result, or it would leave without it.
    app.providers.read(analyticsServiceProvider);
    await vi.waitUntil(() => app.providers.read(accountDimensionProvider) !== undefined);
    track(new AnalyticsEvent('a', 'b'));
    const [hit] = await app.hits();
    expect(hit?.get('dimension6')).toBe('2');
  });
});

// A guest's source gets ":guest" and no number; an account's comes with a number of days.
test.each([
  ['a guest', undefined, 'xtream:guest', null],
  ['an account', sessionOf('anna'), 'xtream', '3'],
])('the first play of %s is told once', async (_, session, name, days) => {
  await start({ session });
  // A throwaway provider that returns its own ref, because recordFirstPlay needs one.
  const owner = app.providers.read(provider((ref) => ref));
  await recordFirstPlay(owner, 'xtream');
  // Another source doesn't make it a first play again, so this call sends nothing.
  await recordFirstPlay(owner, 'm3u');
  const sent = await app.hits();
  expect(sent.map((query) => [query.get('e_a'), query.get('e_n'), query.get('e_v')])).toEqual([
    ['first_play', name, days],
  ]);
});

test('a playback that could not start is told by its code', async () => {
  await start();
  // The first two errors carry a code that ends up in the name. The plain one becomes UNKNOWN, and
  // its message is not part of the name.
  const errors = [
    new PlaybackConflictException('busy'),
    new OrvyApiException('NOT_FOUND', 'gone'),
    new Error('secret'),
  ];
  for (const error of errors) trackBootstrapPlaybackFailure(app.providers, error);
  const names = (await app.hits()).map((query) => query.get('e_n'));
  // Hits that leave together may overtake each other.
  expect(new Set(names)).toEqual(
    new Set(['bootstrap:PLAYBACK_CONFLICT', 'bootstrap:NOT_FOUND', 'bootstrap:UNKNOWN']),
  );
});
