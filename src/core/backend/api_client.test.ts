import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import type { Answer } from '../../../test/world/stand_in_server.ts';
import { HostError } from '../../platform/host/errors.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { AppRuntimeInfo } from '../environment/app_runtime_info.ts';
import { clockProvider } from '../environment/clock.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import type { ApiClient } from './api_client.ts';
import { apiClientProvider } from './api_client_provider.ts';
import { type BackendWorld, createBackendWorld } from './testing/backend_world.ts';

const REFRESH = '/v1/auth/refresh';
const CALL = '/v1/me/legal-acceptance';
const LIFETIME_S = 900;
const limits = { connectMs: 2_000, headMs: 2_000, chunkMs: 2_000 };
/**
 * A 401 with a code of its own, which tells this refusal from the errors that the client makes up
 * itself.
 */
const refused: Answer = jsonAnswer({ error: { code: 'REFUSED' } }, 401);

let world: BackendWorld;
let backend: BackendPartner;
let client: ApiClient;
let now: Date;

beforeEach(async () => {
  world = await createBackendWorld();
  ({ backend } = world);
  now = new Date('2026-12-24T20:00:00Z');
  client = startApp();
});

afterEach(async () => {
  // Spies go before the world ends; the one on AppErrorReporter would otherwise outlive its test.
  vi.restoreAllMocks();
  await world.end();
});

/** What the next start of the app works with. */
function startApp(): ApiClient {
  // A new container has nothing in memory but works on the same host, so its `loadTokens` shows
  // what was really stored. The clock is read through the variable, so `pass` reaches apps that
  // were started earlier.
  const overrides = [
    overrideValue(hostProvider, world.host),
    overrideValue(clockProvider, () => now),
  ];
  return new ProviderContainer({ overrides }).read(apiClientProvider);
}

function signIn(): Promise<void> {
  return world.signIn(client);
}

function pass(seconds: number): void {
  now = new Date(now.getTime() + seconds * 1000);
}

/**
 * Uses whatever `client` is at that moment, so a test that starts the app anew calls through the
 * new one.
 */
function call(): Promise<void> {
  return client.postNoResult(CALL, { version: '1' }, { authenticated: true });
}

function sent(path: string): number {
  return backend.server.requestsTo(path).length;
}

test('without a session nothing is sent', async () => {
  await expect(call()).rejects.toMatchObject({
    code: 'UNAUTHENTICATED',
    message: 'Missing session',
    status: undefined,
  });
  // The client finds out by itself that the session is missing, which is why the error has no
  // status.
  expect(backend.server.requests).toEqual([]);
});

test('the page of a portal is no success, whatever the backend says with one is', async () => {
  await signIn();
  const headers = { 'content-type': 'text/html; charset=utf-8' };
  // Both answers are HTML with status 200. The bare `OK` passes as success, while the hotel's page
  // is rejected as foreign.
  backend.server.disturb(CALL, { answer: { headers, body: 'OK' }, times: 1 });
  await call();
  backend.server.disturb(CALL, { answer: { headers, body: '<h1>Welcome to the hotel</h1>' } });
  await expect(call()).rejects.toMatchObject({ status: 200, isForeign: true });
});

test('ten calls with an expired token of the last run share one refresh', async () => {
  await signIn();
  // One second past the token's lifetime. The new app has to load the expired token first, so the
  // ten calls meet both the loading and the refresh.
  pass(LIFETIME_S + 1);
  client = startApp();
  await Promise.all(Array.from({ length: 10 }, call));
  expect(sent(REFRESH)).toBe(1);
  const tokens = backend.server.requestsTo(CALL).map(({ headers }) => headers.authorization);
  expect(tokens).toEqual(Array.from({ length: 10 }, () => 'Bearer access-2'));
  expect(await startApp().loadTokens()).toMatchObject({ refreshToken: 'refresh-2' });
});

test('headers that are not known yet are left out, and the refresh says nothing of the device', async () => {
  await signIn();
  // An empty device id has to be left out just like an undefined one.
  AppRuntimeInfo.deviceId = '';
  await client.postJson(CALL, {}, { authenticated: true });
  Object.assign(AppRuntimeInfo, { userAgent: 'Orvy/1 (linux)', apiLanguage: 'fr', deviceId: 'd1' });
  await client.postJson(CALL, {}, { authenticated: true });
  await client.refreshOnce();
  // AppRuntimeInfo is shared by the whole process. It is set back before the expectations, so a
  // failing one does not leave these values to later tests.
  Object.assign(AppRuntimeInfo, {
    userAgent: undefined,
    apiLanguage: undefined,
    deviceId: undefined,
  });

  // In the order of sending; signing in must not add a request to this list.
  const [first, second, refresh] = backend.server.requests.map(({ headers }) => headers);
  expect(Object.keys(first ?? {}).join()).not.toMatch(/orvy|user-agent/);
  expect(second).toMatchObject({
    'accept-language': 'fr',
    'x-orvy-client': 'Orvy/1 (linux)',
    'user-agent': 'Orvy/1 (linux)',
    'x-orvy-device-id': 'd1',
    'content-type': 'application/json',
  });
  expect(Object.keys(refresh ?? {}).join()).not.toMatch(/orvy|user-agent|authorization/);
});

describe('a refused access token', () => {
  beforeEach(signIn);

  test('is replaced once, never twice', async () => {
    backend.server.disturb(CALL, { answer: refused });
    await expect(call()).rejects.toMatchObject({ code: 'REFUSED', status: 401 });
    // The refusal lasts, so the call goes out once with the old token and once with the renewed
    // one, and then gives up.
    expect([sent(CALL), sent(REFRESH)]).toEqual([2, 1]);
  });

  test('gives way to the newer one that another call brought', async () => {
    const response = await client.sendAuthenticated(async (headers) => {
      // Stands for another call that renews the token while this one is under way. The check for
      // access-1 limits this to the first attempt; the second brings access-2 and needs no further
      // refresh.
      if (headers.Authorization === 'Bearer access-1') await client.refreshOnce();
      return client.httpClient.send({ url: backend.url + CALL, headers, limits });
    });
    expect(response.status).toBe(204);
    expect(sent(REFRESH)).toBe(1);
  });
});

describe('a refresh', () => {
  beforeEach(signIn);

  test('that fails again and again is asked for after longer and longer pauses', async () => {
    const works = backend.server.disturb(REFRESH, { answer: { status: 500 } });
    // The pause doubles from 5 seconds and stays at 320. In the first round a refresh after 4
    // seconds is turned down without a request, and one after 5 seconds reaches the backend again.
    for (const seconds of [5, 10, 20, 40, 80, 160, 320, 320]) {
      await expect(client.refreshOnce()).rejects.toMatchObject({ code: 'HTTP_500' });
      const before = sent(REFRESH);
      pass(seconds - 1);
      await expect(client.refreshOnce()).rejects.toMatchObject({ code: 'REFRESH_BACKOFF' });
      expect(sent(REFRESH)).toBe(before);
      pass(1);
    }
    // The last pause was no longer than 320 seconds, as this attempt is let through. It starts a
    // new one, which `force` skips; the success then clears it, so the plain refresh after that
    // works at once.
    await expect(client.refreshOnce()).rejects.toMatchObject({ code: 'HTTP_500' });
    works();
    await client.refreshOnce({ force: true });
    await client.refreshOnce();
  });

  test('that failed is asked for at once when the clock is set back', async () => {
    backend.server.disturb(REFRESH, { hangUp: true, times: 1 });
    await expect(client.refreshOnce()).rejects.toThrow();
    // A pause that simply ended at a fixed time would now last two hours and five seconds.
    pass(-7200);
    await client.refreshOnce();
  });

  test.each([{ hangUp: true }, { breakOffAfter: 9 }])(
    'that the network ends by %j counts as a failure',
    async (trouble) => {
      backend.server.disturb(REFRESH, trouble);
      await expect(client.refreshOnce()).rejects.toThrow();
      // The backoff shows that the broken connection was counted, and the stored refresh-1 that
      // the old token was kept for another try.
      await expect(client.refreshOnce()).rejects.toMatchObject({ code: 'REFRESH_BACKOFF' });
      expect(await startApp().loadTokens()).toMatchObject({ refreshToken: 'refresh-1' });
    },
  );

  test('serves the next page, too, when its own one is gone before the answer', async () => {
    const works = backend.server.disturb(REFRESH, { delayMs: 300 });
    const lost = client.refreshOnce();
    // The request has to be on its way before the next page starts, or there would be nothing to
    // take over.
    await vi.waitFor(() => expect(sent(REFRESH)).toBe(1));
    client = startApp();
    // Even `force` sends no second request while the first is still unanswered; the new page gets
    // the tokens which that one brings.
    expect(await client.refreshOnce({ force: true })).toMatchObject({
      tokens: { refreshToken: 'refresh-2' },
    });
    await lost;
    expect(sent(REFRESH)).toBe(1);
    works();
    await call();
  });

  test('never sends a token that an earlier page has used up', async () => {
    const late = startApp();
    // Puts refresh-1 into the memory of `late`, which the other client then uses up. To reach
    // refresh-3, `late` has to notice the stored refresh-2 and send that.
    await late.loadTokens();
    await client.refreshOnce();
    await late.refreshOnce();
    expect(await startApp().loadTokens()).toMatchObject({ refreshToken: 'refresh-3' });
  });

  test('takes the token of the page where none could be stored', async () => {
    // The second sign-in succeeds although nothing can be written: its refresh-2 lives in memory
    // only, while the store still holds refresh-1. The refresh must go by memory and then store
    // refresh-3.
    const change = vi.spyOn(world.host.secrets, 'change').mockRejectedValue(new Error('locked'));
    await signIn();
    change.mockRestore();
    expect(await client.refreshOnce()).toMatchObject({ tokens: { refreshToken: 'refresh-3' } });
    expect(await startApp().loadTokens()).toMatchObject({ refreshToken: 'refresh-3' });
  });

  test('gives no token away while the next one could not be stored', async () => {
    const full = new HostError('DISK_FULL', 'No room');
    const change = vi.spyOn(world.host.secrets, 'change').mockRejectedValue(full);
    await expect(client.refreshOnce()).rejects.toMatchObject({ code: 'DISK_FULL' });
    // The store is tried before the request. Otherwise the backend could use up the old token
    // while the new one had nowhere to go.
    expect(sent(REFRESH)).toBe(0);
    change.mockRestore();
    await client.refreshOnce({ force: true });
  });

  test('is one for all, also when somebody signs in while the last session is read', async () => {
    client = startApp();
    // Not awaited, so the sign-in comes while this refresh is still reading the stored session.
    const early = client.refreshOnce();
    const saved = signIn();
    await Promise.all([early, saved, client.refreshOnce()]);
    expect(sent(REFRESH)).toBe(1);
  });

  test('that is refused ends the session', async () => {
    const report = vi.spyOn(AppErrorReporter, 'report');
    const ended = vi.fn();
    client.sessionEnded.listen(ended);
    // The access token and the refresh token are both refused from here on, so the call fails with
    // the error of the refresh.
    backend.sessions.endAll();

    await expect(call()).rejects.toMatchObject({ code: 'INVALID_REFRESH_TOKEN', status: 401 });
    expect(ended).toHaveBeenCalledTimes(1);
    expect(report).toHaveBeenCalledWith(expect.anything(), 'auth_session_refused');
    expect(await startApp().loadTokens()).toBeUndefined();
    // With the tokens gone, the next call fails without asking the backend.
    await expect(call()).rejects.toMatchObject({ code: 'UNAUTHENTICATED' });
  });

  // Tokens named `late` would show up in the checks if the overtaken answer were taken after all.
  const renewed = JSON.stringify({ tokens: { access_token: 'late', refresh_token: 'late' } });

  // After a sign-out no token may come back, and after a new sign-in refresh-2 has to stay. The
  // 403 row shows that a refusal meant for the old session does not end the new one.
  test.each([
    ['a sign-out', 200, () => client.clearSession(), 'UNAUTHENTICATED', undefined],
    ['a new sign-in', 200, signIn, 'SESSION_REPLACED', 'refresh-2'],
    ['a new sign-in', 403, signIn, 'HTTP_403', 'refresh-2'],
  ])(
    'that is overtaken by %s and ends with %i changes nothing',
    async (_, status, change, code, kept) => {
      const ended = vi.fn();
      client.sessionEnded.listen(ended);
      // The change happens while the answer is being produced: the refresh has been sent, but its
      // tokens have not arrived. This fixes the order without timers.
      const body = (async function* () {
        await change();
        yield Buffer.from(renewed);
      })();
      backend.server.disturb(REFRESH, { answer: { status, body } });

      await expect(client.refreshOnce()).rejects.toMatchObject({ code });
      expect((await client.loadTokens())?.refreshToken).toBe(kept);
      // Memory and store are checked separately, since the late answer could have changed just one
      // of them.
      expect((await startApp().loadTokens())?.refreshToken).toBe(kept);
      expect(ended).not.toHaveBeenCalled();
    },
  );
});

test('a streamed answer is there before it ends', async () => {
  await signIn();
  const endless = (async function* () {
    yield Buffer.from('data: 1\n');
    // Does not settle, so a client that collected the whole body first could not hand over the
    // first chunk.
    await new Promise(() => {});
  })();
  backend.server.serve('/events', backend.sessions.guard({ body: endless }));
  const url = await client.resolveUri('/events', { since: 'a b' });
  const response = await client.send(
    (headers) => client.httpClient.send({ url, headers, limits }),
    { authenticated: true },
  );
  const reader = response.body.getReader();
  expect(new TextDecoder().decode((await reader.read()).value)).toBe('data: 1\n');
  expect(backend.server.requests[0]?.query.get('since')).toBe('a b');
  // The server will not end this body, so the reader has to let go of it.
  await reader.cancel();
});
