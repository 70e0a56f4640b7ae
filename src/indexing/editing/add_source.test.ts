import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { endlessAnswer } from '../../../test/world/endless_answer.ts';
import { analyticsServiceProvider } from '../../core/analytics/analytics_service.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { addM3uSource, addStremioAddon, addXtreamSource, newSourceId } from './add_source.ts';
import { updateStremioAddon } from './update_source.ts';

const analytics = { isEnabled: true, trackEvent: vi.fn<(event: object) => void>() };

let world: IndexingWorld;

beforeEach(async () => {
  analytics.trackEvent.mockReset();
  world = await createIndexingWorld([overrideValue(analyticsServiceProvider, analytics as never)]);
});

afterEach(() => world.end());

const ids = (): string[] | undefined =>
  world.providers.read(sourcesNotifierProvider).value?.map(({ id }) => id);

test('a good account is in use at once, and on the other devices', async () => {
  const { baseUrl, ...login } = world.panel.config;
  // The blanks and the slash at the end must go, so that the stored address equals the panel's
  // own. The blank name must give way to "My Xtream source".
  const typed = { ...login, baseUrl: ` ${baseUrl}/ `, name: ' ' };
  const { record } = await addXtreamSource(world.providers, typed, { id: 'home' });
  expect(ids()).toEqual(['home']);
  // Adding only schedules the index run, so titles and channels can be counted once the
  // coordinator is idle.
  await world.coordinator.idle();
  expect(await world.counts('home')).toEqual({ titles: 5, channels: 11 });
  // Once by the check, once by the index.
  expect(world.runs()).toBe(2);
  expect(record).toMatchObject({ health: 'healthy', channelCount: 11, hasVod: true });
  expect(world.queued).toHaveLength(1);
  // The first source of an empty list gets sort order 0. Single device playback is enforced
  // because the check found that the account allows one connection.
  expect(world.queued[0]?.data).toEqual({
    name: 'My Xtream source',
    source_type: 'xtream',
    config_values: world.panel.config,
    epg_url: null,
    is_active: true,
    enforce_single_device_playback: true,
    sort_order: 0,
    changed_fields: [],
  });
  const event = { category: 'source', action: 'add_ok', name: 'xtream', value: 11 };
  expect(analytics.trackEvent.mock.calls[0]).toMatchObject([event]);
});

test('a playlist without anything to play is kept, switched off', async () => {
  world.setPlaylist('empty', []);
  const typed = { playlistUrl: `${world.server.origin}/empty.m3u`, name: 'Salon' };
  const { record, validation } = await addM3uSource(world.providers, typed);
  expect(validation.errorCode).toBe('EMPTY_PLAYLIST');
  // Read from the store, to show that a failed check still saves the record. No run is scheduled
  // for it, so its index stays idle.
  expect(await world.record(record.id)).toMatchObject({
    name: 'Salon',
    health: 'unhealthy',
    isActive: false,
    lastErrorCode: 'EMPTY_PLAYLIST',
    indexState: 'idle',
  });
  const event = { action: 'add_fail', name: 'm3u:EMPTY_PLAYLIST' };
  expect(analytics.trackEvent.mock.calls).toEqual([[expect.objectContaining(event)]]);
});

test('whoever leaves while an endless playlist is checked has added nothing', async () => {
  // This playlist never ends by itself, so only the abort can finish the check.
  const answer = endlessAnswer('', () => '#EXTINF:-1,Channel\nhttp://h.test/1\n');
  world.server.disturb('/endless.m3u', { answer });
  const leaving = new AbortController();
  const typed = { playlistUrl: `${world.server.origin}/endless.m3u`, name: '' };
  const adding = addM3uSource(world.providers, typed, { signal: leaving.signal });
  // Waits for the request, so that the abort meets a download under way and not one that has yet
  // to begin.
  await vi.waitFor(() => expect(world.server.requests).toHaveLength(1));
  leaving.abort();
  await expect(adding).rejects.toMatchObject({ name: 'AbortError' });
  // The server must see the end too, or the download would go on behind the rejected promise.
  await vi.waitFor(() => expect(world.server.requests[0]?.ended.aborted).toBe(true));
  expect(await world.providers.read(sourcesNotifierProvider.future)).toEqual([]);
});

test('a new source stands behind the others', async () => {
  // The orders are out of sequence on purpose. The new source must get 4 + 1 = 5; the number of
  // sources would give 3, and so would the order of the one added last, 2 + 1.
  for (const [index, sortOrder] of [0, 4, 2].entries()) {
    await world.addPanel(`s${index}`, { sortOrder, isActive: false });
  }
  const typed = { playlistUrl: `${world.server.origin}/new.m3u`, name: '' };
  const { record } = await addM3uSource(world.providers, typed);
  expect(record.sortOrder).toBe(5);
  expect(ids()?.at(-1)).toBe(record.id);
});

test('an addon has one record, however its address is written', async () => {
  const manifest = { version: '1', id: 'a', name: 'Evening', resources: ['stream'], types: [] };
  world.server.serve('/Evening/manifest.json', { body: JSON.stringify(manifest) });
  const address = `${world.server.origin}/Evening`;
  const { id, name, configValues } = await addStremioAddon(
    world.providers,
    `${address}/manifest.json`,
  );
  // The address with a blank, its configure page, its manifest and any fragment all mean the same
  // addon.
  const ends = ['/ ', '/configure', '/configure/', '/configure#/top', '/manifest.json/', '#top'];
  for (const end of ends) await addStremioAddon(world.providers, ` ${address}${end}`);
  // The scheme of an address ignores case, so "Http" must not make a second record.
  await addStremioAddon(world.providers, address.replace('http', 'Http'));
  expect(ids()).toEqual([id]);
  // The slash and the capital each become an underscore, so "/Evening" ends up as "__vening".
  expect(id).toMatch(/^stremio:http___127_0_0_1_\d+__vening$/);
  expect([name, configValues]).toEqual(['Evening', { baseUrl: address, recordId: id }]);
});

test('an addon that knows by a query who asks has one record, too, called as it always was', async () => {
  const manifest = { version: '1', id: 'a', name: 'Evening', resources: ['stream'], types: [] };
  world.server.serve('/a/manifest.json', { body: JSON.stringify(manifest) });
  const address = `${world.server.origin}/a`;
  const baseUrl = `${address}/manifest.json?key=7`;
  // With a query, the stored address keeps manifest.json in its path, unlike the plain address in
  // the test before. All three spellings must come to that form.
  for (const typed of [baseUrl, `${address}/configure?key=7#top`, `${address}?key=7`]) {
    const { configValues } = await addStremioAddon(world.providers, typed);
    expect(configValues['baseUrl']).toBe(baseUrl);
  }
  expect(ids()).toHaveLength(1);
});

test('an addon keeps the record that an earlier version made of a capital or a bare query', async () => {
  const manifest = { version: '1', id: 'a', name: 'Evening', resources: ['stream'], types: [] };
  world.server.serve('/a/manifest.json', { body: JSON.stringify(manifest) });
  const { host } = new URL(world.server.origin);
  const repository = world.providers.read(sourcesRepositoryProvider);
  // The typed address alone would not lead to this id. Adding and updating must both recognize the
  // addon among the stored records and keep the id it has.
  const id = 'stremio:_ttp___a_key_7';
  const configValues = { baseUrl: `Http://${host}/a?key=7`, recordId: id };
  await repository.upsertSource(sourceOf(id, { type: 'stremio', configValues }));
  const typed = `http://${host}/a/manifest.json?key=7`;
  await addStremioAddon(world.providers, typed);
  await updateStremioAddon(world.providers, id, typed);
  expect(ids()).toEqual([id]);
});

test('an addon that can not be used is not added', async () => {
  // Unlike a playlist that fails its check, an addon is rejected before anything is stored.
  const adding = addStremioAddon(world.providers, `${world.server.origin}/none`);
  await expect(adding).rejects.toMatchObject({ code: 'NOT_FOUND' });
  expect(await world.providers.read(sourcesNotifierProvider.future)).toEqual([]);
});

// A name without any Latin letter or digit leaves nothing between "src_" and the time, hence two
// underscores. The 1000 milliseconds become 1000000.
test.each([
  ['Télé du Salon!', 'src_t_l_du_salon_1000000'],
  ['Россия', 'src__1000000'],
])('the id of %s', (name, id) => {
  expect(newSourceId(name, new Date(1000))).toBe(id);
});
