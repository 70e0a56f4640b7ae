/*
 * Plays choices of a profile against a backend whose requests can be held, broken off or refused,
 * and checks that each like ends up with the profile it was made in. The usual course is to hold a
 * path, act in the app, let the request go and compare what the backend has recorded. A hold has
 * to be in place before the request it is meant to catch. The app and the backend are made anew
 * for each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import type { AppCore } from '../testing/app_core.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { profileSessionProvider } from './profile_session.ts';

const MUTATIONS = '/v1/sync/mutations';

let backend: BackendPartner;
let app: AppCore;

beforeEach(async () => {
  ({ app, backend } = await startAccountWorld());
});

afterEach(() => app.stop());

const confirmed = () => app.providers.read(confirmedProfileProvider);
/**
 * Goes through the profile session, unlike `chooseAndLeave`, which asks the confirmed profile
 * directly because it needs a signal to give up with.
 */
const open = (id: string, pin?: string) =>
  app.providers.read(profileSessionProvider.notifier).select(id, { pin });
const sync = () => app.providers.read(syncEngineRunProvider)({ force: true });
const like = (id: string) => app.providers.read(favoritesRepositoryProvider).toggle(favoriteOf(id));
const selectOf = (id: string) => `/v1/me/profiles/${id}/select`;
const profileOf = (id: string) => backend.account.profiles.find((one) => one.id === id)!;
const openedAtBackend = () => backend.sessions.of(backend.account)[0]?.profile?.id;

/** By profile, what the backend knows. */
function likes(): Record<string, unknown[]> {
  const of = ({ id }: { readonly id: string }) =>
    backend.account.records.existing(id, 'favorite').map(({ identity }) => identity.content_id);
  const all = backend.account.profiles.map((profile) => [profile.id, of(profile)] as const);
  // Profiles without likes are left out, so an exact match with `{ ben: ['603'] }` also proves
  // that nobody else got one.
  return Object.fromEntries(all.filter(([, ids]) => ids.length > 0));
}

/**
 * Lets the sync that follows the opening of a profile finish, so that the next steps don't race
 * with it.
 */
async function isUpToDate(): Promise<void> {
  await vi.waitFor(() =>
    expect(app.providers.read(startupProfileSyncProvider).status).toBe('ready'),
  );
}

/** Somebody's patience ends when the backend has the request. */
async function chooseAndLeave(id: string, pin?: string): Promise<void> {
  // The path may have been asked before: with one earlier request, the wait below ends at the
  // second.
  const asked = backend.server.requestsTo(selectOf(id)).length;
  const waiting = new AbortController();
  const choice = confirmed().select(id, { pin, signal: waiting.signal });
  // The expectation is attached before the wait and the abort, so that the rejection finds a
  // handler whenever it comes. It can be awaited only after the abort, which brings it about.
  const end = expect(choice).rejects.toThrow('No patience');
  await vi.waitFor(() => expect(backend.server.requestsTo(selectOf(id))).toHaveLength(asked + 1));
  waiting.abort(new Error('No patience'));
  await end;
}

test.each([
  ['gets to it after the next one', 'holdBack', ['anna', 'paula']],
  ['takes two in another order', 'holdBack', ['paula', 'anna']],
  ['only answers late', 'hold', ['anna', 'paula']],
] as const)(
  'what one profile likes is its own when nobody waits for a choice and the backend %s',
  async (_, hold, order) => {
    // Both holds are set before the first choice; each returns the function that lets its request
    // go, so the rows can pick the order.
    const release = {
      anna: backend.server[hold](selectOf('anna')),
      paula: backend.server[hold](selectOf('paula')),
    };
    await chooseAndLeave('anna');
    await chooseAndLeave('paula', '1234');
    await open('ben');
    await like('603');
    await sync();
    // Even a forced sync sends nothing while older choices are open, as the backend might still
    // switch to one of them.
    expect(likes()).toEqual({});
    for (const id of order) {
      release[id]();
      // Waits until the backend has recorded this choice before the next is let go, or the order
      // of the row wouldn't be certain.
      await vi.waitFor(() => expect(profileOf(id).lastSelectedAt).toBeDefined());
    }
    // With both older choices settled, the like arrives without another sync being asked for, and
    // under Ben alone.
    await vi.waitFor(() => expect(likes()).toEqual({ ben: ['603'] }));
    expect(openedAtBackend()).toBe('ben');
  },
);

test('a profile comes with its likes also while an older choice has no answer', async () => {
  const identity = { provider: 'tmdb', media_type: 'movie', content_id: '603' };
  backend.account.records.put('ben', { kind: 'favorite', identity, data: {} });
  // Never let go in this test: Ben's like has to come down without an answer to Anna's choice.
  backend.server.holdBack(selectOf('anna'));
  await chooseAndLeave('anna');
  await open('ben');
  await isUpToDate();
  expect(await app.providers.read(favoritesRepositoryProvider).listFavorites()).toHaveLength(1);
});

test('when a choice failed because the network broke, the next profile is in step at once', async () => {
  // Breaks the connection once only. Opening Ben succeeds all the same, and the choice of Anna
  // after it gets through, so her like arrives without a forced sync.
  backend.server.disturb(selectOf('ben'), { hangUp: true, times: 1 });
  await open('ben');
  await open('anna');
  await like('603');
  await vi.waitFor(() => expect(likes()).toEqual({ anna: ['603'] }));
});

test.each([
  ['opens at once', 'ben', undefined],
  ['waits for the backend', 'paula', '1234'],
])(
  'what is on its way for one profile arrives before the next one is chosen, which %s',
  async (_, next, pin) => {
    await open('anna');
    await isUpToDate();
    // Keeps Anna's like on its way while the next profile is opened.
    const letIn = backend.server.holdBack(MUTATIONS);
    await like('603');
    await vi.waitFor(() => expect(backend.server.requestsTo(MUTATIONS)).toHaveLength(1));
    const opened = open(next, pin);
    const selectedId = () => app.providers.read(selectedProfileIdProvider);
    // Time is moved on with each try until Anna no longer counts as confirmed, although her like
    // is still held.
    await vi.waitFor(async () => {
      await app.time.pass(5000);
      expect(confirmed().is('anna')).toBe(false);
    });
    await app.time.pass(0);
    // Without a PIN the profile opens before the backend is asked. With one, waiting here would
    // never end, since the choice can't be sent until `letIn` is called below.
    if (pin === undefined) await opened;
    expect(selectedId()).toBe(pin === undefined ? next : 'anna');
    // The backend must not hear of the next profile while the held like is unanswered, or '603'
    // might be filed under the wrong one.
    expect(backend.server.requestsTo(selectOf(next))).toEqual([]);
    letIn();
    await opened;
    await vi.waitFor(() => expect(confirmed().is(next)).toBe(true));
    await like('604');
    await vi.waitFor(() => expect(likes()).toEqual({ anna: ['603'], [next]: ['604'] }));
  },
);

test('a PIN that is refused stays so when an older answer still took it', async () => {
  const release = backend.server.hold(selectOf('paula'));
  await chooseAndLeave('paula', '1234');
  // The held request was sent while '1234' was still right; the second choice with the same PIN
  // comes after the change and gets a 403.
  profileOf('paula').pin = '5678';
  await expect(confirmed().select('paula', { pin: '1234' })).rejects.toMatchObject({ status: 403 });
  const answer = vi.fn();
  // Listens before the release, or the late answer could pass unnoticed.
  confirmed().lateAnswers.listen(answer);
  release();
  await vi.waitFor(() => expect(answer).toHaveBeenCalled());
  // The late approval neither confirms Paula nor lifts the need for her PIN: the newer refusal
  // counts.
  expect([confirmed().needsPin('paula'), confirmed().is('paula')]).toEqual([true, false]);
});

test('what was liked right before a sign-out still arrives', async () => {
  await open('anna');
  await isUpToDate();
  const letIn = backend.server.holdBack(MUTATIONS);
  await like('603');
  await vi.waitFor(() => expect(backend.server.requestsTo(MUTATIONS)).toHaveLength(1));
  // Not awaited yet: the session disappears at once, while the request with the like is still held
  // and must not be broken off. Signing out is awaited only after `letIn`.
  const signedOut = app.providers.read(accountSessionProvider.notifier).signOut();
  await vi.waitFor(() => expect(app.providers.read(accountSessionProvider).value).toBeUndefined());
  expect(backend.server.requestsTo(MUTATIONS)[0]?.ended.aborted).toBe(false);
  letIn();
  await signedOut;
  expect(likes()).toEqual({ anna: ['603'] });
});

test('a choice of somebody who signed out is none of the next session', async () => {
  const letIn = backend.server.holdBack(selectOf('anna'));
  await chooseAndLeave('anna');
  await app.providers.read(accountSessionProvider.notifier).signOut();
  await app.signIn(backend);
  await open('ben');
  // Anna's choice belongs to the first session and reaches the backend only when the second one
  // has opened Ben. It must not draw the like of '603' over to Anna.
  letIn();
  await like('603');
  await sync();
  expect(likes()).toEqual({ ben: ['603'] });
});
