/*
 * Runs the update controller against a backend that listens on a real address, with the host of
 * the same test world. Each `startApp` builds a new provider container but keeps that host, so
 * calling it twice in a test is like closing the app and opening it again. Tests set what the
 * backend offers, or spoil its answer, before they start.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createHost } from '../../host/create_host.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import {
  type Manifest,
  NEXT,
  type SignedAnswer,
  updateKeys,
} from '../../test/world/backend/updates.ts';
import { type BackendWorld, createBackendWorld } from '../core/backend/testing/backend_world.ts';
import { hostProvider } from '../core/environment/host_provider.ts';
import { type StartTimer, timerProvider } from '../core/environment/timer.ts';
import { overrideValue, ProviderContainer } from '../platform/providers/providers.ts';
import {
  appUpdateControllerProvider,
  type AppUpdateState,
  NOTHING_KNOWN,
} from './app_update_controller.ts';
import { hearsOfUpdatesProvider } from './app_update_providers.ts';

let world: BackendWorld;

// A new world for each test, so nothing that one has learnt of updates reaches the next.
beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  world = await createBackendWorld();
});

afterEach(async () => {
  vi.restoreAllMocks();
  await world.end();
});

/** Time that is over at once. */
const startTimer: StartTimer = (_, work) => {
  // The work runs only after the caller has its cancel function in hand, but no real time passes,
  // whatever duration was asked for.
  queueMicrotask(work);
  return () => undefined;
};

async function startApp() {
  const providers = new ProviderContainer({
    overrides: [overrideValue(hostProvider, world.host), overrideValue(timerProvider, startTimer)],
  });
  providers.listen(appUpdateControllerProvider, () => undefined);
  // The state as it was when the start was over, before the explicit check below changes it.
  const atStart = await providers.read(appUpdateControllerProvider).future;
  const controller = providers.read(appUpdateControllerProvider.notifier);
  await controller.checkNow();
  return { providers, controller, atStart };
}

async function start(): Promise<AppUpdateState | undefined> {
  return (await startApp()).providers.read(appUpdateControllerProvider).value;
}

test('a newer build is offered with its notes', async () => {
  world.backend.updates.offer = NEXT;
  expect((await start())?.checkResult).toMatchObject({
    availability: 'optional',
    manifest: { version: '2.0.0', notes: { fr: expect.stringMatching(/^Les chaînes/) as string } },
  });
});

// The running build is number 1, so the same number is nothing new.
test.each<[string, Partial<Manifest>]>([
  ['the build that runs', { build: 1 }],
  ['a way to install that only phones know', { transport: 'apk' }],
  ['nothing', { availability: 'none' }],
])('%s is no update', async (_, offer) => {
  world.backend.updates.offer = { ...NEXT, ...offer };
  expect(await start()).toMatchObject({
    checkResult: { availability: 'none' },
    hasCheckFailed: false,
  });
});

// Rows with a function spoil the answer itself, so it is malformed or its signature or key no
// longer fits. The others change what the manifest says, and are refused for their content.
test.each<[string, Partial<Manifest>, ((answer: SignedAnswer) => object)?]>([
  [
    'one byte of the payload changed',
    {},
    (answer) => ({ ...answer, payload: answer.payload.replace('2.0.0', '2.0.1') }),
  ],
  ['an unknown key', {}, (answer) => ({ ...answer, key_id: 'other' })],
  ['no signature', {}, ({ payload }) => ({ payload })],
  ['no object', {}, () => []],
  ['another platform', { platform: 'android' }],
  ['another distribution', { distribution: 'play' }],
  ['another channel', { channel: 'beta' }],
  ['a build that is older than one already told of', { build: 2 }],
])('%s: the answer changes nothing', async (_, offer, spoil) => {
  const { updates } = world.backend;
  // The first start accepts this answer, which says there is no update but makes build 3 known.
  // That is why build 2 is refused later on.
  updates.offer = { ...NEXT, build: 3, availability: 'none' };
  await start();
  // Unspoilt, this would be a required update to build 4, so an answer wrongly believed would show
  // in the result.
  updates.offer = { ...NEXT, build: 4, availability: 'required', ...offer };
  if (spoil) updates.spoil = spoil;
  expect(await start()).toMatchObject({ hasCheckFailed: true });
  // Starts once more, to see that the refused answer wasn't kept for later either.
  expect((await start())?.checkResult).toBeUndefined();
});

test('a start waits for the answer only when the last one left no choice', async () => {
  const isKnownAtStart = async () => (await startApp()).atStart.checkResult !== undefined;
  world.backend.updates.offer = { ...NEXT, availability: 'required' };
  // Nothing is known at the first start, which then hears of the required update; the second one
  // waits for its answer.
  expect([await isKnownAtStart(), await isKnownAtStart()]).toEqual([false, true]);
  world.backend.updates.offer = { ...NEXT, availability: 'none' };
  // The last answer was still "required", so the first of these starts waits and learns that there
  // is nothing. The next one has no reason to wait any more.
  expect([await isKnownAtStart(), await isKnownAtStart()]).toEqual([true, false]);
});

test('a later check never puts the app behind a loader, and without an answer all stays', async () => {
  world.backend.updates.offer = NEXT;
  const { providers, controller } = await startApp();
  const seen: string[] = [];
  // Begins to listen only after the first check, so `seen` holds just what the second one changes.
  providers.listen(appUpdateControllerProvider, ({ isLoading, value }) => {
    seen.push(`${isLoading} ${value?.isBusy} ${value?.checkResult?.availability}`);
  });
  world.backend.server.disturb('/v1/updates/check', { hangUp: true });
  await controller.checkNow();
  // The check shows as `isBusy` and never as `isLoading`, and the offer from before stays although
  // the connection broke off.
  expect(seen).toEqual(['false true optional', 'false false optional']);
});

// The options are functions because the table is read before `beforeEach` has made a world.
test.each([
  ['keys', () => ({ backend: world.backend.url })],
  ['a backend', () => ({ updateKeys })],
])('without %s nobody is asked', async (_, options) => {
  // A host of its own, which lacks one of the two things a check needs; the test also has to close
  // it itself.
  const host = await createHost({ dataFolder: await temporaryFolder(), ...options() });
  const providers = new ProviderContainer({ overrides: [overrideValue(hostProvider, host)] });
  await providers.read(appUpdateControllerProvider.notifier).checkNow();
  expect(providers.read(appUpdateControllerProvider).value).toEqual(NOTHING_KNOWN);
  expect(await providers.read(hearsOfUpdatesProvider).future).toBe(false);
  // The backend counts its checks, so this shows that no request went out, not just that none
  // succeeded.
  expect(world.backend.updates.checks).toBe(0);
  await host.close();
});
