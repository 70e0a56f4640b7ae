import { afterEach, beforeEach, expect, test } from 'vitest';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { kidsChannels } from '../../../test/world/xtream/panel_lists.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import { asyncProvider, override } from '../../platform/providers/providers.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { deleteSource, setSourceActive } from '../refresh/change_source.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { addM3uSource, addStremioAddon, addXtreamSource } from './add_source.ts';
import { switchSource } from './switch_source.ts';
import {
  revalidateSource,
  setSingleDevicePlayback,
  updateM3uSource,
  updateStremioAddon,
  updateXtreamSource,
} from './update_source.ts';

let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld([
    override(
      signedInSessionProvider,
      asyncProvider(() => sessionOf('anna')),
    ),
  ]);
});
afterEach(() => world.end());

const NOT_FOUND = 'SOURCE_NOT_FOUND';
/**
 * Handed to disturb, which returns a function that ends the trouble.
 */
const trouble = { answer: { status: 503 } };

/** Lets something happen while the panel is being asked. */
async function duringCheck(work: Promise<unknown>, change: () => Promise<unknown>): Promise<void> {
  // Counted before anything is awaited here, so the work that was just started hasn't sent its
  // request yet. Awaiting something between its start and this call could count that request
  // already, and the poll would wait for another.
  const asked = world.server.requests.length;
  await expect.poll(() => world.server.requests.length).toBeGreaterThan(asked);
  await change();
  await work;
}

/** Ends when nothing is left of it. */
async function deleteWhole(sourceId: string): Promise<void> {
  // Read before the deletion, or the rise that marks its end could be missed.
  const revision = world.providers.read(liveCatalogRevisionProvider);
  await deleteSource(world.providers, sourceId);
  await expect
    .poll(() => world.providers.read(liveCatalogRevisionProvider))
    .toBeGreaterThan(revision);
}

/**
 * A function, so that each call copies the panel's configuration as it is by then.
 */
const typedPanel = () => ({ ...world.panel.config, name: 'Panel' });

test('a source that is deleted while its new address is checked stays deleted', async () => {
  await world.addPanel('home');
  world.server.disturb('/player_api.php', { delayMs: 100 });
  const editing = updateXtreamSource(world.providers, 'home', typedPanel());
  // The expectation is attached before the deletion is awaited. Otherwise the edit could be
  // refused while nobody handles it yet, and count as an unhandled rejection.
  const refused = expect(editing).rejects.toThrow(NOT_FOUND);
  await duringCheck(refused, () => deleteWhole('home'));
  expect(world.providers.read(sourcesNotifierProvider).value).toEqual([]);
  // A put after the delete would bring the source back.
  expect(world.queued.map(({ action }) => action)).toEqual(['put', 'delete']);
});

test('what the user changes during a check is kept', async () => {
  await world.addPanel('home', { isActive: false });
  world.server.disturb('/player_api.php', { delayMs: 100 });
  const checking = revalidateSource(world.providers, 'home');
  // Both changes are stored while the answer is delayed. The check must add its findings to the
  // record as it is afterwards, not write back the one it began with.
  await duringCheck(checking, async () => {
    await setSourceActive(world.providers, 'home', true);
    await setSingleDevicePlayback(world.providers, 'home', true);
  });
  expect(await world.record('home')).toMatchObject({
    health: 'healthy',
    isActive: true,
    enforceSingleDevicePlayback: true,
  });
});

test('films of an account that was still being read when another took its place are gone', async () => {
  const server = await StandInServer.start();
  const { config, lists } = startXtream(server, '', kidsChannels);
  // The second account has no films or series, so any title found at the end must come from the
  // first.
  Object.assign(lists, { get_vod_streams: [], get_series: [] });
  await world.addPanel('home');
  // Keeps the first panel's answers back until the returned function is called.
  const goOn = world.server.hold('/player_api.php');
  const reading = world.coordinator.syncNow('home');
  // The old account must have been asked before the new one takes its place, or there would be no
  // late answer to discard.
  await expect.poll(() => world.server.requests.length).toBe(1);
  await updateXtreamSource(world.providers, 'home', { ...config, name: 'Kids' });
  // It ends well, a moment too late.
  goOn();
  await reading;
  await world.coordinator.idle();
  expect(await world.counts('home')).toEqual({ titles: 0, channels: kidsChannels.length });
  expect(await world.record('home')).toMatchObject({ indexState: 'ready' });
  await server.close();
});

test('what is known of a panel plays at once with its new password, but not with another account', async () => {
  const { providers, panel } = world;
  await world.addPanel('home');
  await world.coordinator.syncNow('home');
  const passwords = async () => {
    const channels = await providers.read(liveCatalogDbProvider).channelsByNumber(1, ['home']);
    const films = await providers
      .read(searchIndexRepositoryProvider)
      .entriesForSources(['home'], { limit: 1 });
    // The password is the last part but one of a stream's path: x/lamp/7 gives lamp.
    return [...channels, ...films].map(({ streamUrl }) => streamUrl?.path.split('/').at(-2));
  };
  expect(await passwords()).toEqual(['lamp', 'lamp']);
  // From here on the panel can't be read, so new stream addresses can only come from changing what
  // is already stored.
  world.server.disturb('/player_api.php', trouble);
  panel.config.password = 'new/lamp';
  providers.listen(settledCatalogRevisionProvider, () => undefined);
  const searched = providers.read(settledCatalogRevisionProvider);
  await updateXtreamSource(providers, 'home', { password: 'new/lamp' });
  // Who has found a film's streams looks for them again now, not when all has been read.
  expect(providers.read(settledCatalogRevisionProvider)).toBeGreaterThan(searched);
  // The slash is encoded, so the password remains a single part of the path.
  expect(await passwords()).toEqual(['new%2Flamp', 'new%2Flamp']);
  await updateXtreamSource(providers, 'home', { username: 'ben', password: 'tree' });
  // With another username it is another account, whose password mustn't be put into the streams of
  // the old one.
  expect(await passwords()).toEqual(['new%2Flamp', 'new%2Flamp']);
});

test('an edit changes nothing else, also where that changed during its check', async () => {
  const { providers, panel } = world;
  await world.addPanel('home', { name: 'Old' });
  const answered = world.server.hold('/player_api.php');
  const editing = updateXtreamSource(providers, 'home', { name: 'New' });
  const elsewhere = { ...panel.config, baseUrl: `${panel.config.baseUrl}/moved` };
  await duringCheck(editing, async () => {
    const sources = providers.read(sourcesRepositoryProvider);
    // Written straight to the repository, past the edit that is under way, as a change from
    // another device would be.
    await sources.editSource('home', (source) => ({ ...source, configValues: elsewhere }));
    // Released only now, so the check surely ends after the other change was stored.
    answered();
  });
  // The edit is applied a second time to the record found after the check. It names no
  // configuration, so the moved address stays.
  expect(await world.record('home')).toMatchObject({ name: 'New', configValues: elsewhere });
});

test('the first good check brings what a good addition has; later ones leave it to the user', async () => {
  const recover = world.server.disturb('/player_api.php', trouble);
  // Added while the panel fails, so the record is unhealthy and knows of no channels or films: it
  // has never passed a check.
  await addXtreamSource(world.providers, typedPanel(), { id: 'home' });
  const isSingle = async () => (await world.record('home'))?.enforceSingleDevicePlayback;
  expect(await isSingle()).toBe(false);
  recover();
  await revalidateSource(world.providers, 'home');
  // The first good check finds an account with a single connection and switches the limit on.
  expect(await isSingle()).toBe(true);

  await setSingleDevicePlayback(world.providers, 'home', false);
  const recoverAgain = world.server.disturb('/player_api.php', trouble);
  // A failed check leaves the channel count and the films as they were. By these the next good
  // check sees that it isn't the first, and leaves the user's choice alone.
  await revalidateSource(world.providers, 'home');
  recoverAgain();
  await revalidateSource(world.providers, 'home');
  expect(await isSingle()).toBe(false);
});

test('a typing error that is corrected costs nothing else; what people switched off stays off', async () => {
  const { providers } = world;
  const wrong = { ...typedPanel(), password: 'typo' };
  const { record } = await addXtreamSource(providers, wrong, { id: 'home' });
  expect(record).toMatchObject({ health: 'unhealthy', isActive: false });
  const correct = () => updateXtreamSource(providers, 'home', typedPanel());
  // The source was off because its first check failed, so the first good one switches it on.
  expect(await correct()).toMatchObject({ health: 'healthy', isActive: true });
  await setSourceActive(providers, 'home', false);
  // The record was healthy before this check, so being off was the user's doing.
  expect(await correct()).toMatchObject({ health: 'healthy', isActive: false });
});

test('a playlist has the guide that it names, also after a change of its address', async () => {
  const { server, providers } = world;
  const address = (name: string) => `${server.origin}/lists/${name}`;
  const serve = (name: string, head: string) =>
    server.serve(`/lists/${name}`, { body: `#EXTM3U ${head}\n#EXTINF:-1,One\nhttp://tv.test/1\n` });
  serve('first', 'url-tvg="http://guide.test/1.xml"');
  serve('second', 'url-tvg="http://guide.test/2.xml"');
  serve('third', '');
  // The first check fails, so the playlist is added without learning its guide.
  const recover = server.disturb('/lists/first', trouble);
  const { record } = await addM3uSource(providers, { playlistUrl: address('first'), name: 'List' });
  const guide = async () => (await world.record(record.id))?.epgUrl;
  recover();
  await revalidateSource(providers, record.id);
  // A guide is taken from a check only where the record has none.
  expect(await guide()).toBe('http://guide.test/1.xml');
  const change = (name: string) =>
    updateM3uSource(providers, record.id, { playlistUrl: address(name), name: 'Other' });
  expect((await change('second')).epgUrl).toBe('http://guide.test/2.xml');
  // The old guide goes with the old address. Were it kept, this list would still show the second
  // one's.
  expect((await change('third')).epgUrl).toBeUndefined();
  expect(await world.record(record.id)).toMatchObject({ name: 'Other', isActive: true });
});

test('an addon at another address takes the place of the old one', async () => {
  const { server, providers } = world;
  const manifest = { version: '1', id: 'a', name: 'Addon', resources: ['stream'], types: [] };
  // One answer for any address with a single part before the manifest, so old, last, new and
  // newest all pass their check.
  server.serve(/^\/\w+\/manifest\.json$/, { body: JSON.stringify(manifest) });
  // Takes index 0, so the old addon stands at 1 and the last one at 2. Only a place that is handed
  // on puts the moved addon at 1.
  await world.addPanel('first');
  const old = await addStremioAddon(providers, `${server.origin}/old`);
  await addStremioAddon(providers, `${server.origin}/last`);
  await setSourceActive(providers, old.id, false);
  const revision = providers.read(liveCatalogRevisionProvider);
  const moved = await updateStremioAddon(providers, old.id, `${server.origin}/new`);
  // The old addon is deleted once the new one is stored; the revision rises when its catalog has
  // gone, too.
  await expect.poll(() => providers.read(liveCatalogRevisionProvider)).toBeGreaterThan(revision);
  const sources = await providers.read(sourcesRepositoryProvider).listSources();
  expect(sources.map(({ id }) => id).indexOf(moved.id)).toBe(1);
  expect(sources.some(({ id }) => id === old.id)).toBe(false);
  expect(moved).toMatchObject({ isActive: false, sortOrder: old.sortOrder });

  await deleteWhole(moved.id);
  const editing = updateStremioAddon(providers, moved.id, `${server.origin}/newest`);
  // The new address is checked first, and only then is the old record looked for. As it is gone,
  // nothing is stored.
  await expect(editing).rejects.toThrow(NOT_FOUND);
});

test('a source of an unknown kind can not be checked', async () => {
  await world.addPanel('odd', { type: 'other' });
  // No adapter knows this kind. The message is the one that revalidation passes along, not the
  // default made from the type.
  await expect(revalidateSource(world.providers, 'odd')).rejects.toThrow('SOURCE_TYPE_UNSUPPORTED');
  await expect(setSingleDevicePlayback(world.providers, 'gone', true)).rejects.toThrow(NOT_FOUND);
});

test('a source that is switched on after its server has recovered is healthy, with all that its first check brings', async () => {
  const recover = world.server.disturb('/player_api.php', trouble);
  const { record } = await addXtreamSource(world.providers, typedPanel());
  expect(record).toMatchObject({ health: 'unhealthy', isActive: false });
  recover();
  // The health is read before the switch, and the check follows once the source is on.
  await switchSource(world.providers, record.id, true);
  await world.coordinator.idle();
  expect(await world.record(record.id)).toMatchObject({
    health: 'healthy',
    indexState: 'ready',
    enforceSingleDevicePlayback: true,
  });
  // Once by the check, once by the index.
  expect(world.runs()).toBe(2);
});

test('a source that is switched on, and off again while it is checked, stays off', async () => {
  const recover = world.server.disturb('/player_api.php', trouble);
  await addXtreamSource(world.providers, typedPanel(), { id: 'home' });
  recover();
  // Set after the recovery, so that the check succeeds but leaves time to switch off again.
  world.server.disturb('/player_api.php', { delayMs: 100 });
  const switching = switchSource(world.providers, 'home', true);
  await duringCheck(switching, async () => {
    // Waits until the first switch is stored. Otherwise the second could come before it and be
    // overwritten.
    await expect.poll(async () => (await world.record('home'))?.isActive).toBe(true);
    await switchSource(world.providers, 'home', false);
  });
  // This is the first good check, which would switch on a source that was off when it began. This
  // one was on by then, so the later switching off stands.
  expect(await world.record('home')).toMatchObject({ health: 'healthy', isActive: false });
});
