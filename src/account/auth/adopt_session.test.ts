import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { sourceChangeReactionsProvider } from '../../indexing/refresh/source_change_reactions.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { AppCore } from '../testing/app_core.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';
import { authRepositoryProvider } from './auth_repository.ts';

/**
 * Tests make this path fail or hold its answer back, to control when the account's list arrives.
 */
const BOOTSTRAP = '/v1/me/bootstrap';

/**
 * Set anew for each test. One test also replaces `app` midway, which is why the helpers below read
 * it at each call.
 */
let backend: BackendPartner;
let app: AppCore;
let dataFolder: string;

// The folder is kept in a variable so that a second app can be started on what the first one left
// behind.
beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  dataFolder = await temporaryFolder();
  app = await AppCore.start({ dataFolder, backend });
  app.open();
});

afterEach(async () => {
  await app.stop();
  await backend.server.close();
});

const sources = () => app.providers.read(sourcesRepositoryProvider);
const listed = async () => (await sources().listSources()).map(({ id }) => id);
/**
 * Sources are filed under an empty profile id, where the favorites further down have 'anna' or
 * 'ben': they belong to the whole account.
 */
const sentSources = () =>
  backend.account.records.existing('', 'source').map(({ identity, data }) => ({
    id: identity.source_id,
    config: data.config_values,
  }));

/**
 * Waits for 'ready' together with the profile's own id, because a 'ready' left from another
 * profile would let the test go on too early.
 */
async function openProfile(id: string): Promise<void> {
  await app.providers.read(accountBootstrapProvider.future);
  await app.providers.read(profileSessionProvider.notifier).select(id);
  await vi.waitFor(() =>
    expect(app.providers.read(startupProfileSyncProvider)).toEqual({
      status: 'ready',
      profileKey: id,
    }),
  );
}

test("a guest's sources come to the account, passwords included, and what it deletes stays gone", async () => {
  const config = (password: string) => ({ baseUrl: 'http://h.test', username: 'u', password });
  for (const id of ['s1', 's2']) {
    await sources().upsertSource(sourceOf(id, { configValues: config(`secret ${id}`) }));
  }
  await app.signIn(backend);
  expect(await listed()).toEqual(['s1', 's2']);
  await openProfile('anna');
  await vi.waitFor(() =>
    expect(sentSources()).toEqual([
      { id: 's1', config: config('secret s1') },
      { id: 's2', config: config('secret s2') },
    ]),
  );

  // Their own echo must not come in between.
  await vi.waitFor(async () =>
    expect((await sources().listSources()).map(({ syncState }) => syncState)).toEqual([
      'synced',
      'synced',
    ]),
  );
  await sources().deleteSource('s1');
  await sources().queueSourceDelete('s1');
  // The backend ends the session, and the same person signs in again.
  app.providers.read(accountSessionProvider.notifier).clearLocalSession();
  // This is the guest's list now. Had its copy of s1 survived the deletion, the next sign-in would
  // bring s1 back, since copyGuestSourcesToAccount adds whatever id the account doesn't have in
  // use.
  expect(await listed()).toEqual(['s2']);
  await app.signIn(backend);
  expect(await listed()).toEqual(['s2']);
  // An addon has the same id each time.
  app.providers.read(accountSessionProvider.notifier).clearLocalSession();
  // The earlier deletion must not block the same id for good. The account has s2 in use, so only
  // s1 is added, and it goes behind the others: s2, s1.
  await sources().upsertSource(sourceOf('s1', { configValues: config('again') }));
  await app.signIn(backend);
  expect(await listed()).toEqual(['s2', 's1']);
});

// The same panel turns up under several ids, and one must remain. The guest adds it as s1, which
// the account keeps unsent, and later again as s2. With nothing on the backend s1 stays; where
// another device has sent it as s9, s1 gives way as well.
test.each([
  ['has it once', 's1'],
  ["has another device's", 's9'],
])(
  'an account that was left before a profile was opened still gets what its guest added, and %s',
  async (_, expected) => {
    const panel = { configValues: { baseUrl: 'http://h.test', username: 'u', password: 'secret' } };
    const lastIndexedAt = new Date().toISOString();
    await sources().upsertSource(sourceOf('s1', { ...panel, lastIndexedAt }));
    await app.signIn(backend);
    await app.providers.read(accountBootstrapProvider.future);
    const account = app.providers.read(accountSessionProvider.notifier);
    await account.signOut();
    expect(await listed()).toEqual([]);
    const storage = app.providers.read(sourceStorageProvider);
    // The repository lists nothing of an account that was left, so its records are read from
    // storage under the account's own key.
    const kept = await storage.readOwn(storageKeyOf(backend.account.user.id));
    // Its catalogue is gone.
    expect(kept).toMatchObject([{ id: 's1', lastIndexedAt: undefined }]);
    await account.register({ email: 'mia@mail.example', password: 'long enough' });
    // Had s1 stayed with the guest, this new account would have been given it too.
    expect(await listed()).toEqual([]);
    await account.signOut();

    await sources().upsertSource(sourceOf('s2', panel));
    if (expected === 's9') {
      const data = { source_type: 'xtream', config_values: panel.configValues, is_active: true };
      backend.account.records.put('', { kind: 'source', identity: { source_id: 's9' }, data });
    }
    await app.signIn(backend);
    await openProfile('anna');
    expect(await listed()).toEqual([expected]);
    await vi.waitFor(() =>
      expect(sentSources()).toEqual([{ id: expected, config: panel.configValues }]),
    );

    // Also shows that s2 was taken from the guest's list. Otherwise it would count as a new source
    // at the next sign-in and fill the list again.
    await sources().deleteSource(expected);
    account.clearLocalSession();
    await app.signIn(backend);
    expect(await listed()).toEqual([]);
  },
);

// The third value tells whether the account was signed in on this device before, and lost its
// session, ahead of the guest's adding s1.
test.each([
  ['has it', 's1', false],
  ["keeps another device's", 's9', false],
  ['has it after an expired session', 's1', true],
])(
  'where the app ends in the middle of a sign-in, the account still gets what its guest added, and %s',
  async (_, expected, hasExpired) => {
    const credentials = { email: 'anna@mail.example', password: backend.account.password };
    if (hasExpired) {
      const session = app.providers.read(accountSessionProvider.notifier);
      await session.signIn(credentials);
      session.clearLocalSession();
    }
    const panel = { configValues: { baseUrl: 'http://h.test', username: 'u', password: 'secret' } };
    await sources().upsertSource(sourceOf('s1', panel));
    if (expected === 's9') {
      const data = { source_type: 'xtream', config_values: panel.configValues, is_active: true };
      backend.account.records.put('', { kind: 'source', identity: { source_id: 's9' }, data });
    }
    // Goes to the repository directly: tokens and user are kept, but the account session hears
    // nothing of it. Stopping the app here leaves a sign-in that is only half done.
    await app.providers.read(authRepositoryProvider).signInWithPassword(credentials, {});
    await app.stop();
    app = await AppCore.start({ dataFolder, backend });
    app.open();
    // Whoever is known here is let in before the backend is asked.
    const session = () => app.providers.read(accountSessionProvider);
    await vi.waitFor(() => expect(session().value).toBeDefined());
    await app.time.pass(0);
    // A session taken from the device has `offline: true`. Only an answer of the backend makes it
    // false, so this waits until the account has really been asked.
    await vi.waitFor(() => expect(session().value).toMatchObject({ offline: false }));
    await openProfile('anna');
    await vi.waitFor(() =>
      expect(sentSources()).toEqual([{ id: expected, config: panel.configValues }]),
    );
    expect(await listed()).toEqual([expected]);
  },
);

// The first account's list can't be read, so the app is waiting to ask again when the second one
// signs in. Neither the guest's s1 nor a late answer may cross over.
test('where somebody else signs in while an account is waited for, each has only its own sources', async () => {
  await sources().upsertSource(sourceOf('s1'));
  const mia = backend.accounts.add('mia@mail.example', 'long enough');
  const data = { source_type: 'xtream', config_values: { password: 'hers' }, is_active: true };
  mia.records.put('', { kind: 'source', identity: { source_id: 'hers' }, data });
  const works = backend.server.disturb(BOOTSTRAP, { answer: { status: 503 } });
  await app.signIn(backend);
  // Once this delay is noted, the first request has failed and the next attempt is pending.
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(5000));
  works();
  const session = app.providers.read(accountSessionProvider.notifier);
  await session.signIn({ email: mia.user.email, password: mia.password });
  const ofAnna = storageKeyOf(backend.account.user.id);
  const kept = await app.providers.read(sourceStorageProvider).readOwn(ofAnna);
  expect(kept.map(({ id }) => id)).toEqual(['s1']);
  expect(await listed()).toEqual(['hers']);
  // One failed request for the first account and one for the second. A third would mean that the
  // attempt for the account that was left still went out.
  expect(backend.server.requestsTo(BOOTSTRAP)).toHaveLength(2);
});

// Here s1 is already synced, so the guest's s2 is no copy of an unsent source and isn't held back
// at sign-in. It has to go later, when the account's list can be read.
test.each([
  ['can be read only later', false],
  ['tells its list only after a sync', true],
])(
  'a panel that a guest added again is there once, also where the account %s',
  async (_, isOvertaken) => {
    const panel = { configValues: { baseUrl: 'http://h.test', username: 'u', password: 'secret' } };
    await app.signIn(backend);
    await openProfile('anna');
    await sources().upsertSource(sourceOf('s1', panel));
    await vi.waitFor(async () =>
      expect(await sources().findById('s1')).toMatchObject({ syncState: 'synced' }),
    );
    app.providers.read(accountSessionProvider.notifier).clearLocalSession();
    await sources().upsertSource(sourceOf('s2', panel));
    const works = backend.server.disturb(BOOTSTRAP, { answer: { status: 503 } });
    await app.signIn(backend);
    await openProfile('anna');
    await sources().editSource('s1', (source) => ({ ...source, name: 'Panel' }));
    await app.providers.read(syncEngineRunProvider)({ force: true });
    works();
    // Keeps the answer back until goOn(), so that a sync can end between the question and its
    // answer.
    const goOn = backend.server.hold(BOOTSTRAP);
    const refreshing = app.providers.read(accountBootstrapProvider.notifier).refresh();
    if (isOvertaken) {
      // hasSyncedSince asks for a sync strictly later than the question. Without this second both
      // could carry the same time, and the list would not count as overtaken.
      await app.time.pass(1000);
      await app.providers.read(syncEngineRunProvider)({ force: true });
    }
    goOn();
    await refreshing;
    await app.providers.read(syncEngineRunProvider)({ force: true });
    expect(await listed()).toEqual(['s1']);
    expect(sentSources()).toEqual([{ id: 's1', config: panel.configValues }]);
  },
);

// Two things can start a reading: the source being new here, and the forced one that
// adoptAccountSources schedules after a new sign-in. Together they may fetch the list once,
// whether the record was changed long ago or just now.
test.each(['2026-01-01T00:00:00Z', new Date().toISOString()])(
  'a new device reads the sources of the account at once, and only once: changed at %s',
  async (updatedAt) => {
    const list = '/list.m3u';
    backend.server.serve(list, { body: '#EXTM3U\n#EXTINF:-1,One\nhttp://h.test/1\n' });
    backend.account.records.put('', {
      kind: 'source',
      identity: { source_id: 's1' },
      data: {
        name: 'List',
        source_type: 'm3u',
        config_values: { m3uUrl: backend.server.origin + list },
        is_active: true,
      },
      updatedAt,
    });
    app.providers.listen(sourceChangeReactionsProvider, () => undefined);
    await app.signIn(backend);
    await app.providers.read(accountBootstrapProvider.future);
    await app.providers.read(sourceIndexingCoordinatorProvider).idle();
    // Ten minutes pass so that a second reading, put off until later, would show up in the count.
    await app.time.pass(600_000);
    await app.providers.read(sourceIndexingCoordinatorProvider).idle();
    expect(backend.server.requestsTo(list)).toHaveLength(1);
  },
);

test('what the backend sends with a profile stays with that profile', async () => {
  const favorite = (contentId: string) => ({
    kind: 'favorite',
    identity: { provider: 'tmdb', media_type: 'movie', content_id: contentId },
    data: {},
  });
  backend.account.records.put('anna', favorite('1'));
  backend.account.records.put('ben', favorite('2'));
  await app.signIn(backend);
  await app.providers.read(accountBootstrapProvider.future);
  const profiles = app.providers.read(profileSessionProvider.notifier);
  // Two profiles are chosen at once, so an answer for one may arrive when the other is already in
  // use.
  await Promise.all([profiles.select('anna'), profiles.select('ben')]);
  await openProfile('ben');
  const favorites = app.providers.read(favoritesRepositoryProvider);
  const ofProfile = async (profileId: string) =>
    (await favorites.listStored({ accountId: 'user-1', profileId })).map((one) => one.contentId);
  expect(await ofProfile('ben')).toEqual(['2']);
  // The first profile may have been left before its favorites came, which gives '', or after,
  // which gives '1'. A favorite of the other profile would give '2' or '1,2' and fail.
  expect(['', '1']).toContain((await ofProfile('anna')).join());
});
