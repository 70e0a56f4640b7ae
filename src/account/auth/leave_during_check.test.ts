/*
 * Checks what becomes of a source that is still being checked when the account changes. The server
 * holds its answer back, the test signs out or registers meanwhile, and only then lets the answer
 * through. An account's unfinished addition must be aborted and leave nothing to the next account,
 * while a guest's own one must follow him into the account that he registers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { addM3uSource, addStremioAddon } from '../../indexing/editing/add_source.ts';
import { importStremioAddons } from '../../indexing/editing/import_stremio_addons.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import type { AppCore } from '../testing/app_core.ts';
import { accountSessionProvider } from './account_session.ts';

const ADDON = JSON.stringify({
  version: '1',
  id: 'a',
  name: 'A',
  resources: ['stream'],
  types: [],
});
const PLAYLIST = '#EXTM3U\n#EXTINF:-1,One\nhttp://h.test/1\n';
/**
 * Open at the end, so that it covers /key and /key/next, the two addresses of the import, with one
 * hold.
 */
const PATHS = /^\/key/;

let backend: BackendPartner;
let app: AppCore;

beforeEach(async () => {
  ({ app, backend } = await startAccountWorld());
});

afterEach(() => app.stop());

const session = () => app.providers.read(accountSessionProvider.notifier);
const newcomer = { email: 'mia@mail.example', password: 'long enough' };
const listed = async () =>
  (await app.providers.read(sourcesRepositoryProvider).listSources()).map(({ id }) => id);

/** Begins it, and has the source fall silent in the middle of its answer. */
async function beginCheck<Added>(body: string, add: (url: string) => Promise<Added>) {
  backend.server.serve(PATHS, { body });
  // Held before the addition starts, or the answer could be through before the account changes.
  const goOn = backend.server.hold(PATHS);
  const adding = add(`${backend.server.origin}/key`);
  // Its end may come before anybody asks for it.
  adding.catch(() => undefined);
  // Once the request has arrived, the check is surely under way.
  await vi.waitFor(() => expect(backend.server.requestsTo(PATHS)).toHaveLength(1));
  return { adding, goOn };
}

const additions: [string, string, (url: string) => Promise<unknown>][] = [
  ['an addon', ADDON, (url) => addStremioAddon(app.providers, url)],
  ['a playlist', PLAYLIST, (url) => addM3uSource(app.providers, { playlistUrl: url, name: '' })],
  ['one of several addons', ADDON, (url) => importBoth(url, `${url}/next`)],
];

function importBoth(...addresses: readonly string[]): Promise<unknown> {
  const rows = addresses.map((transportUrl) => ({
    addon: { id: transportUrl, name: 'A', transportUrl, types: [] },
    status: 'fresh' as const,
    isSelected: true,
  }));
  return importStremioAddons(app.providers, rows);
}

test.each(additions)(
  'the next account gets nothing of whoever signs out while %s is checked',
  async (_, body, add) => {
    const { adding, goOn } = await beginCheck(body, add);
    await session().signOut();
    await session().register(newcomer);
    // Released only now, so the answer meets the newcomer's account and not the one that asked for
    // it.
    goOn();
    await expect(adding).rejects.toMatchObject({ name: 'AbortError' });
    expect(await listed()).toEqual([]);
  },
);

test('what a guest is adding goes with him to his account', async () => {
  // Signs out first, so that the check begins as a guest and the registration is the only change
  // during it.
  await session().signOut();
  const { adding, goOn } = await beginCheck(ADDON, (url) => addStremioAddon(app.providers, url));
  await session().register(newcomer);
  goOn();
  const { id } = await adding;
  expect(await listed()).toEqual([id]);
});
