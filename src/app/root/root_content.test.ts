/*
 * Feeds session, profile, sync, update and playback states into a root without a screen and checks
 * which boot state and router come out. The order of the set calls matters, as the root remembers
 * who was signed in and which profile used the app last. Most cases ask whether a router is kept,
 * with its current path, or made anew.
 */
import { expect, test } from 'vitest';
import { profileSessionOf } from '../../account/profiles/testing/profile_of.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import { AsyncValue } from '../../platform/providers/providers.ts';
import { NOTHING_KNOWN } from '../../updates/app_update_controller.ts';
import { startRoot } from './testing/rooted_app.ts';

const required = AsyncValue.data({
  ...NOTHING_KNOWN,
  checkResult: { availability: 'required' } as const,
});

const signedOut = AsyncValue.data(undefined);
const anna = AsyncValue.data(sessionOf('anna'));
const bert = AsyncValue.data(sessionOf('bert'));
/**
 * A promise that never settles keeps a value loading for the whole test.
 */
const never = new Promise<never>(() => undefined);

test('a remembered profile with a PIN is asked for it', () => {
  const root = startRoot();
  root.set('profileBoot', AsyncValue.data({ status: 'pinRequired', profileId: 'p1' }));
  root.set('session', anna);
  expect(root.content.bootState).toEqual({ kind: 'profileGate', pinProfileId: 'p1' });
  expect(root.content.router?.state.path).toBe('/profiles/select');
});

test('the start-up sync holds the app up until it was shown once', () => {
  const root = startRoot();
  root.set('session', AsyncValue.loading(never));
  root.set('profile', AsyncValue.data(profileSessionOf('b')));
  // This finished sync belongs to profile a, while b is active, so it does not let the app in.
  root.set('startupSync', { status: 'ready', profileKey: 'a' });
  root.set('session', anna);
  expect(root.content.bootState.kind).toBe('loading');
  root.set('startupSync', { status: 'ready', profileKey: 'b' });
  expect(root.content.bootState.kind).toBe('ready');
  // The app has been shown by now, so a later sync runs behind it and no longer brings back the
  // loading screen.
  root.set('startupSync', { status: 'syncing', profileKey: 'b' });
  expect(root.content.bootState.kind).toBe('ready');
});

test('pages stay as long as the app does, and are new for somebody else', () => {
  const root = startRoot();
  const { router } = root.content;
  router?.go('/settings');
  root.set('session', anna);
  expect(root.content.router).toBe(router);

  // Going through the profile choice without a sign-out leaves the pages as they were.
  root.set('profileBoot', AsyncValue.data({ status: 'selectionRequired' }));
  root.set('profileBoot', AsyncValue.data({ status: 'ready' }));
  expect(root.content.router).toBe(router);

  // Here the sign-out happens while the choice covers the app, so the pages behind it are given up
  // and the new router begins at /home.
  root.set('profileBoot', AsyncValue.data({ status: 'selectionRequired' }));
  root.set('session', signedOut);
  expect(root.content.router).not.toBe(router);
  expect(root.content.router?.state.path).toBe('/home');
});

test('pages of one profile are not there for the next that is chosen in place of the app', () => {
  const root = startRoot();
  const use = (id?: string) => {
    root.set('profileBoot', AsyncValue.data({ status: id ? 'ready' : 'selectionRequired' }));
    root.set('profile', AsyncValue.data(id === undefined ? undefined : profileSessionOf(id)));
    if (id) root.set('startupSync', { status: 'ready', profileKey: id });
    return root.content;
  };
  root.set('session', anna);
  use('a').router?.go('/settings');
  // A direct change from a to b, with nobody in between, keeps the pages, and from now on they
  // count as b's.
  expect(use('b').router?.state.path).toBe('/settings');
  expect(use().bootState.kind).toBe('profileGate');
  // After nobody comes b again, the last one to use the pages, so /settings is still there.
  expect(use('b').router?.state.path).toBe('/settings');
  use();
  // Now a follows nobody while the pages are b's, so the router is made anew.
  expect(use('a').router?.state.path).toBe('/home');
});

test('whoever signs in chooses a profile from the start, also where another did before', () => {
  const root = startRoot();
  const pinRequired = AsyncValue.data({ status: 'pinRequired', profileId: 'p1' } as const);
  root.set('profileBoot', pinRequired);
  root.set('session', anna);
  // Leaves the gate's router on another page, which Bert must not find after his sign-in.
  root.content.router?.go('/profiles/new');
  root.set('session', signedOut);
  root.set('profileBoot', AsyncValue.data({ status: 'selectionRequired' }));
  root.set('session', bert);
  root.set('profileBoot', pinRequired);
  expect(root.content.router?.state.path).toBe('/profiles/select');
});

test('an app that hears nothing about updates starts all the same', async () => {
  const root = startRoot();
  root.set('update', AsyncValue.loading(never));
  expect(root.content.bootState.kind).toBe('loading');
  // The wait for news about updates ends after these three seconds of fake time. An answer that
  // comes later still counts, as the last step shows.
  await root.time.pass(3000);
  expect(root.content.bootState.kind).toBe('ready');
  root.set('update', required);
  expect(root.content.bootState.kind).toBe('updateRequired');
});

test('an update that leaves no choice waits until nothing plays', () => {
  const root = startRoot();
  root.set('isPlaying', true);
  root.set('update', required);
  expect(root.content.bootState.kind).toBe('ready');
  root.set('isPlaying', false);
  expect(root.content.bootState.kind).toBe('updateRequired');
});
