/*
 * Follows crash reports from configuration to the bytes sent: the real client runs, over a fake
 * HTTP that stores requests and answers 200. Most tests configure the service, switch it on, cause
 * errors, page changes or requests, and read the result through sentEvents. The service keeps its
 * state in its module, beyond the end of a test, so it is switched off and the stored requests are
 * emptied before the next one. The last test calls the scrubbing functions directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import type { Host } from '../../platform/host/host.ts';
import type { HostHttp, HttpRequest } from '../../platform/host/http.ts';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { override, provider, ProviderContainer } from '../../platform/providers/providers.ts';
import { channelFor, PlayerStage, requestFor } from '../../player/testing/player_stage.ts';
import { backendUrlProvider } from '../backend/backend_url.ts';
import { httpClientProvider } from '../backend/http_client.ts';
import { hostProvider } from '../environment/host_provider.ts';
import * as CrashClient from './crash_client.ts';
import type { CrashReportConfig } from './crash_report_config.ts';
import {
  applyCrashReportsSetting,
  configureCrashReports,
  setCrashReportSurface,
} from './crash_reports.ts';
import { crashReportNavigatorObservers } from './navigator_observers.ts';
import { ProviderFailureObserver } from './provider_failure_observer.ts';
import { AppErrorReporter, reportHandledError } from './report_handled_error.ts';
import { scrubBreadcrumb, scrubCrashEvent } from './scrub_crash_event.ts';

/**
 * The sample rate of 1 keeps all transactions; the test of pages would otherwise pass only by
 * chance.
 */
const config: CrashReportConfig = {
  enabled: true,
  dsn: `https://${'a'.repeat(32)}@ingest.partner.test/42`,
  environment: 'beta',
  release: 'orvy_app@1.2.3+4',
  dist: 'linux-direct',
  platform: 'linux',
  distribution: 'direct',
  channel: 'beta',
  version: '1.2.3',
  buildNumber: '4',
  tracesSampleRate: 1,
};

/**
 * Parsed lines are cast to this without a check, so it lists just what the tests look at.
 */
interface SentEvent {
  readonly type?: string;
  readonly tags?: Readonly<Record<string, string>>;
  readonly fingerprint?: readonly string[];
  readonly contexts: Readonly<Record<string, unknown>>;
  readonly exception?: { readonly values: readonly { type: string; value: string }[] };
  readonly transaction?: string;
  readonly breadcrumbs?: readonly unknown[];
}

const limits = { connectMs: 1, headMs: 1, chunkMs: 1 };
const requests: HttpRequest[] = [];
const http: HostHttp = {
  async send(request) {
    requests.push(request);
    return { status: 200, url: request.url, headers: {}, body: new ReadableStream() };
  },
};

/** The reports that reached the service, each with all that stands in its envelope. */
async function sentEvents(): Promise<SentEvent[]> {
  // The client is loaded by a dynamic import, so there is none until the queued start has run.
  await vi.waitFor(() => expect(CrashClient.getClient()).toBeDefined());
  // Waits up to a second for what the client still holds; without it the requests could be read
  // too early.
  await CrashClient.getClient()?.flush(1000);
  // An envelope is lines of JSON, headers and payloads mixed. Empty lines are read as {}, and the
  // filter leaves the events: the envelope's header has an event_id too, but no contexts.
  return requests
    .flatMap(({ body }) => String(body).split('\n'))
    .map((line) => JSON.parse(line || '{}') as SentEvent)
    .filter((item) => 'event_id' in item && 'contexts' in item);
}

/**
 * A test gives only the parts of the host it touches; the cast hides that the others are absent.
 * The observer must be passed here for failing providers to be reported.
 */
function containerOf(host: object): ProviderContainer {
  const given = provider(() => host as Host);
  const overrides = [override(hostProvider, given)];
  return new ProviderContainer({ overrides, onFailure: ProviderFailureObserver });
}

beforeEach(async () => {
  // Comes before the emptying: closing the client can still send what it holds, and that belongs
  // to the test before.
  await applyCrashReportsSetting(false);
  // Emptied in place, because http and sentEvents share this array.
  requests.length = 0;
});

test('nothing is sent while the service is off, or without an endpoint', async () => {
  // With enabled false the setting returns before running is changed, so the service stays off.
  configureCrashReports({ ...config, enabled: false, dsn: '' }, http);
  await applyCrashReportsSetting(true);
  reportHandledError(new Error('lost'));
  // Configuring only stores the config. The earlier wish was not remembered, so this error is lost
  // as well.
  configureCrashReports(config, http);
  reportHandledError(new Error('lost'));
  await applyCrashReportsSetting(true);
  await applyCrashReportsSetting(false);
  reportHandledError(new Error('lost'));
  // A last start would bring out errors that had been held back for later, and it gives sentEvents
  // a live client.
  await applyCrashReportsSetting(true);
  expect(await sentEvents()).toEqual([]);
});

test('a report says what happened where, without what would name a user or a server', async () => {
  configureCrashReports(config, http);
  // Set while the service is off, so it is only remembered. On start the scope first writes the
  // surface 'unknown', then 'tv' replaces it, as queued work keeps its order.
  await setCrashReportSurface('tv');
  await applyCrashReportsSetting(true);
  reportHandledError(new Error('open http://u:p@tv.example.net/live/anna/s3cret/42.ts'), {
    message: 'Failed for bob@mail.example',
    extras: { source_id: 'src_1', attempt: 2, address: 'http://tv.example.net/a/b' },
    tags: { origin: 'http://tv.example.net/x' },
    fingerprint: ['source', 'token=abc'],
  });
  const [event] = await sentEvents();
  // Of an address the scheme and the last part of the path remain: '/live/anna/s3cret/42.ts'
  // becomes '/…/42.ts', without login or host. The default entry in the fingerprint keeps the
  // service's own grouping, which the other parts refine.
  expect(event).toMatchObject({
    release: 'orvy_app@1.2.3+4',
    environment: 'beta',
    dist: 'linux-direct',
    level: 'error',
    tags: { platform: 'linux', surface: 'tv', origin: 'http://[source-host]/…/x' },
    fingerprint: ['{{ default }}', 'source', 'token=[Filtered]'],
    exception: { values: [{ type: 'Error', value: 'open http://[source-host]/…/42.ts' }] },
  });
  // An exact comparison: source_id has to be gone altogether, not masked, while the number 2
  // passes unchanged.
  expect(event?.contexts.orvy_handled_error).toEqual({
    message: 'Failed for [redacted-email]',
    attempt: 2,
    address: 'http://[source-host]/…/b',
  });
  // Searches the whole bodies, so a leak in a header, a tag or a breadcrumb would be found too.
  expect(requests.map(({ body }) => String(body)).join()).not.toMatch(/example\.net|s3cret|src_1/);
});

test('the names of what is played stay in the log of this device', async () => {
  // Only watches: the lines are still printed.
  const printed = vi.spyOn(console, 'log');
  configureCrashReports(config, http);
  await applyCrashReportsSetting(true);
  await vi.waitFor(() => expect(CrashClient.getClient()).toBeDefined());
  const playback = containerOf({}).read(currentPlaybackProvider.notifier);
  for (const request of [requestFor('Velvet Film.mkv'), channelFor('Velvet Channel')]) {
    playback.open(request);
    const stage = new PlayerStage(request);
    await stage.play();
    await stage.fail('OPEN_FAILED', `Failed to open ${request.url.toString()}.`);
    stage.player.dispose();
    playback.clear();
  }
  // Breadcrumbs travel with an event, so an error has to follow the playback.
  reportHandledError(new Error('later'));
  const [event] = await sentEvents();
  // The s flag lets the pattern run across line breaks between the two names.
  expect(printed.mock.calls.join()).toMatch(/Velvet Film.*Velvet Channel/s);
  // Shows that log lines do arrive as breadcrumbs, with the name replaced. Without this the next
  // check could pass because nothing was told.
  expect(JSON.stringify(event?.breadcrumbs)).toContain('dispose() title=[name]');
  expect(requests.map(({ body }) => String(body)).join()).not.toContain('Velvet');
});

test('a caught error is told by its origin alone', async () => {
  configureCrashReports(config, http);
  await applyCrashReportsSetting(true);
  AppErrorReporter.report(new Error('one'), 'queue');
  AppErrorReporter.report(new Error('two'), 'platform_dispatcher', { fatal: true });
  const [caught, fatal] = await sentEvents();
  expect(caught?.tags).toMatchObject({ operation: 'queue' });
  // An error that isn't fatal has no such tag at all, rather than 'false'.
  expect(caught?.tags).not.toHaveProperty('fatal');
  expect(caught?.contexts).not.toHaveProperty('orvy_handled_error');
  expect(caught?.fingerprint).toBeUndefined();
  // Tags are texts, so true arrives as 'true'.
  expect(fatal?.tags).toMatchObject({ operation: 'platform_dispatcher', fatal: 'true' });
});

test('pages are told as transactions and as what came before an error, without whose they are', async () => {
  configureCrashReports(config, http);
  await applyCrashReportsSetting(true);
  const page = () => ({ kind: instantKind, content: null });
  const routes = ['/home', '/details/:id', '/live'].map((path) => ({ path, page }));
  const observers = crashReportNavigatorObservers;
  const router = new Router({ routes, initialLocation: '/home', errorPage: page, observers });
  // Encoding turns the slashes of the address into %2F, so it stays one segment and matches ':id'.
  router.go(`/details/${encodeURIComponent('local:http://tv.example.net/anna/s3cret/42.mkv')}`);
  router.go('/live');
  reportHandledError(new Error('later'));
  const events = await sentEvents();
  expect(events.find(({ type }) => type === 'transaction')).toMatchObject({
    transaction: '/details/:id',
  });
  // Both ends of the move are patterns, so the id doesn't show. Other breadcrumbs may stand beside
  // this one.
  expect(events.find(({ exception }) => exception)?.breadcrumbs).toEqual(
    expect.arrayContaining([
      expect.objectContaining({
        data: { action: 'go', from: '/details/:id', to: '/live' },
      }),
    ]),
  );
});

test('requests of the app are told as what came before an error', async () => {
  configureCrashReports(config, http);
  await applyCrashReportsSetting(true);
  const url = 'http://u:p@tv.example.net/live/anna/s3cret/42.ts?token=abc';
  const client = containerOf({ http: { send: async () => ({ status: 503 }) } });
  await client.read(httpClientProvider).send({ url, limits });
  // Here no answer comes at all, unlike the 503 above, which is an answer.
  const lost = containerOf({ http: { send: () => Promise.reject(new Error('lost')) } });
  await expect(lost.read(httpClientProvider).send({ url, limits })).rejects.toThrow('lost');
  reportHandledError(new Error('later'));
  const [event] = await sentEvents();
  const data = { method: 'GET', url: 'http://[source-host]/…/42.ts' };
  // The nested data must match in full, so the second entry can't be met by the breadcrumb with
  // the 503: the lost request needs its own, without a status.
  expect(event?.breadcrumbs).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ category: 'http', data: { ...data, status_code: 503 } }),
      expect.objectContaining({ category: 'http', data }),
    ]),
  );
});

test('a provider that fails is reported by its name, unless the network is away', async () => {
  configureCrashReports(config, http);
  await applyCrashReportsSetting(true);
  // The first text holds the code of a refused connection and counts as the network being away;
  // the second matches nothing of the kind.
  for (const message of ['connect ECONNREFUSED 10.0.0.7:80', 'broken']) {
    const device = { backend: () => Promise.reject(new Error(message)) };
    const value = containerOf({ device }).read(backendUrlProvider).future;
    // Both failures reach the reader alike; they differ only in whether they are reported.
    await expect(value).rejects.toThrow(message);
  }
  const events = await sentEvents();
  expect(events).toHaveLength(1);
  expect(events[0]).toMatchObject({
    tags: { error_origin: 'container', provider: 'backendUrlProvider' },
    fingerprint: ['{{ default }}', 'container', 'backendUrlProvider'],
    contexts: { orvy_handled_error: { message: 'Container provider failure' } },
  });
});

test('of requests only address, method and harmless headers are told', () => {
  const event = scrubCrashEvent({
    type: undefined,
    message: 'raw',
    user: { id: 'anna' },
    request: {
      method: 'GET',
      url: 'http://u:p@h.test/a/b?x=1#y',
      query_string: 'x=1',
      cookies: { session: 'secret' },
      headers: { Authorization: 'Basic dTpw', 'User-Agent': 'Orvy of bob@mail.example' },
    },
  });
  // The login header goes while the harmless one stays with its mail address masked. toEqual
  // passes over undefined, so a dropped field may be unset or deleted.
  expect(event).toEqual({
    request: {
      method: 'GET',
      url: 'http://[source-host]/…/b',
      headers: { 'User-Agent': 'Orvy of [redacted-email]' },
    },
  });
  // The query stands here three times, in the address and under two keys of its own; all three
  // must go.
  const data = {
    url: 'http://h.test/a/b?x=1',
    'http.query': 'x=1',
    'url.query': 'x=1',
    status: 200,
  };
  expect(scrubBreadcrumb({ category: 'fetch', data })).toEqual({
    category: 'fetch',
    data: { url: 'http://[source-host]/…/b', status: 200 },
  });
  // Split into pieces, 'x' no longer shows that it is a password, so the arguments are dropped and
  // only the joined message is kept, masked.
  const printed = { message: 'password: x', data: { arguments: ['password:', 'x'] } };
  expect(scrubBreadcrumb(printed)).toEqual({ message: 'password=[Filtered]', data: {} });
});
