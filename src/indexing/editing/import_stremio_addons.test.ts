import { afterEach, beforeEach, expect, test } from 'vitest';
import { startWorld, type World } from '../../../test/world/world.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import {
  stremioAccountClientProvider,
  stremioAccountServiceProvider,
} from '../../sources/stremio/account/stremio_account_client.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import { importStremioAddons, loadStremioImportRows } from './import_stremio_addons.ts';

let partners: World;
let world: SourcesWorld;

beforeEach(async () => {
  partners = await startWorld();
  // The partners must be up first, since the world is built with their origin.
  const { origin } = partners.stremio.server;
  world = await createSourcesWorld([overrideValue(stremioAccountServiceProvider, origin)]);
});

afterEach(async () => {
  world.providers.dispose();
  await world.end();
  await partners.close();
});

/**
 * Read at each call, because every test has a world of its own.
 */
const client = () => world.providers.read(stremioAccountClientProvider);
const signIn = () => client().login(partners.stremio.email, partners.stremio.password);

test('the addons of an account come one by one; one that fails is named', async () => {
  const key = await signIn();
  const rows = await loadStremioImportRows(world.providers, key);
  expect(rows.map(({ addon, status }) => [addon.name, status])).toEqual([
    ['Evening Films', 'fresh'],
    ['Gone Addon', 'fresh'],
    ['Morning Series', 'fresh'],
  ]);
  const result = await importStremioAddons(world.providers, rows);
  const gone = { name: 'Gone Addon', error: { code: 'NETWORK_ERROR' } };
  // Three rows were chosen and one failed, so 3 - 1 = 2 are imported.
  expect(result).toMatchObject({ imported: 2, failed: [gone] });

  // The same account read again: what was stored is recognised by its record, and what failed is
  // still fresh, so it can be tried again.
  const later = await loadStremioImportRows(world.providers, key);
  expect(later.map(({ status, isSelected }) => [status, isSelected])).toEqual([
    ['alreadyPresent', false],
    ['fresh', true],
    ['alreadyPresent', false],
  ]);
  // Turns the choice round. The import wants a row both selected and fresh, so neither the
  // selected old ones nor the unselected new one is tried.
  const unwanted = later.map((row) => ({ ...row, isSelected: row.status !== 'fresh' }));
  expect(await importStremioAddons(world.providers, unwanted)).toMatchObject({ imported: 0 });
});

test('an addon that answers without being one was reached', async () => {
  const transportUrl = `${partners.stremio.server.origin}/none/manifest.json`;
  // Empties the collection in place, up to nine entries, and puts this one in.
  partners.stremio.addons.splice(0, 9, { transportUrl });
  const rows = await loadStremioImportRows(world.providers, await signIn());
  const { failed } = await importStremioAddons(world.providers, rows);
  // The server did answer, hence another code than the NETWORK_ERROR of an addon that is gone.
  expect(failed).toMatchObject([{ error: { code: 'NOT_FOUND' } }]);
});

test('an addon without a manifest is called by its address', async () => {
  const transportUrl = 'http://addon.test/manifest.json';
  // Neither a bare string nor an address that is a number makes an addon; both are dropped without
  // failing the rest.
  partners.stremio.addons.splice(0, 9, 'odd', { transportUrl }, { transportUrl: 7 });
  const addons = await client().addonCollection(await signIn());
  expect(addons).toEqual([{ id: transportUrl, name: transportUrl, transportUrl, types: [] }]);
});

test('an account may hold the link that installs an addon beside the addon itself', async () => {
  const links = ['stremio://addon.test/manifest.json', 'https://addon.test/manifest.json'];
  partners.stremio.addons.splice(0, 9, ...links.map((transportUrl) => ({ transportUrl })));
  const rows = await loadStremioImportRows(world.providers, await signIn());
  // Both links have the same whole address and so share one key of the map, where the later entry
  // replaces the earlier.
  expect(rows).toMatchObject([{ addon: { transportUrl: links[1] }, status: 'fresh' }]);
});

test('a password is sent as it was typed', async () => {
  const { email, password } = partners.stremio;
  await expect(client().login(email, `${password} `)).rejects.toThrow('STREMIO_LOGIN_ERROR');
});

test.each([
  ['/api/login', { status: 503 }, 'STREMIO_LOGIN_HTTP_503'],
  ['/api/login', { body: '{"result":{"authKey":""}}' }, 'STREMIO_LOGIN_NO_AUTH_KEY'],
  ['/api/login', { body: '{"error":"Wrong"}' }, 'STREMIO_LOGIN_ERROR: Wrong'],
  ['/api/addonCollectionGet', { status: 401 }, 'STREMIO_ADDONS_HTTP_401'],
  ['/api/addonCollectionGet', { body: '{"error":{"code":1}}' }, 'STREMIO_ADDONS_ERROR: {"code":1}'],
  ['/api/addonCollectionGet', { body: '<html>' }, 'not JSON'],
])('%s may answer %j', async (path, answer, message) => {
  // The path decides which of the two calls fails; a failed login never gets as far as the
  // collection.
  partners.stremio.server.disturb(path, { answer });
  const reading = signIn().then((key) => client().addonCollection(key));
  await expect(reading).rejects.toThrow(message);
});
