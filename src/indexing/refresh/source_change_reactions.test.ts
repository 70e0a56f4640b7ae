/*
 * Checks how the app reacts when another device creates, updates, switches or deletes a source. A
 * test writes the new records where the reaction will look for them, sends the change through the
 * repository, and then moves the world's clock or polls until the work is done. The reactions run
 * unawaited, so the tests wait for their effects and not for a returned promise. The number of
 * runs tells a real reading of the panel from a mere rewriting of stored addresses.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import type { SourceChange } from '../../sources/store/source_change.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { backgroundSourceSyncProvider } from '../background_source_sync.ts';
import { SourceSyncTimings } from '../source_sync_timings.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { sourceChangeReactionsProvider } from './source_change_reactions.ts';

const { remoteChangeDelayMs, remoteChangeExtraMs } = SourceSyncTimings;

let world: IndexingWorld;

beforeEach(async () => {
  world = await createIndexingWorld();
  // The provider subscribes when it is built, so without a listener here no change would be heard.
  world.providers.listen(sourceChangeReactionsProvider, () => undefined);
  await world.addPanel('s1');
});

afterEach(() => world.end());

/**
 * A deletion carries no isActive and falls outside this type, so the last test sends its change
 * directly.
 */
type Change = Extract<SourceChange, { isActive: boolean }>;
/**
 * Only announces a change, for s1 and switched on unless told otherwise. The stored record stays
 * as it is, so a test that needs other values writes them first.
 */
const tell = (change: Pick<Change, 'type'> & Partial<Change>) =>
  world.providers
    .read(sourcesRepositoryProvider)
    .changes.send({ sourceId: 's1', isActive: true, ...change });
const guides = () => world.server.requestsTo('/xmltv.php').length;

test.each(['created', 'updated'] as const)(
  'a source that another device %s is read with its guide, but later than there',
  async (type) => {
    tell({ type });
    await vi.waitFor(() => expect(world.coordinator.hasDelayedSync('s1')).toBe(true));
    // One millisecond short of the shortest delay nothing may have been read. The next step brings
    // the total to remoteChangeDelayMs + remoteChangeExtraMs, the longest delay allowed, so the
    // run has to begin somewhere between the two.
    await world.time.pass(remoteChangeDelayMs - 1);
    expect([world.runs(), guides()]).toEqual([0, 0]);
    await world.time.pass(remoteChangeExtraMs + 1);
    await world.coordinator.idle();
    await vi.waitFor(() => expect([world.runs(), guides()]).toEqual([1, 1]));
  },
);

test('the time since the change counts, and a new source that is off is left alone', async () => {
  tell({ type: 'created', isActive: false });
  expect(world.coordinator.hasDelayedSync('s1')).toBe(false);
  // The change is already 300,000 ms old. That time is taken off the wait below, so the run comes
  // in time only if the delay is counted from the change and not from its arrival.
  tell({ type: 'created', changedAt: new Date(world.time.now.getTime() - 300_000) });
  await world.time.pass(remoteChangeDelayMs + remoteChangeExtraMs - 300_000);
  await world.coordinator.idle();
  expect(world.runs()).toBe(1);
});

test('a panel plays at once with the password that another device gave it', async () => {
  await world.coordinator.syncNow('s1');
  const sources = world.providers.read(sourcesRepositoryProvider);
  const before = world.panel.config;
  const configValues = { ...before, password: 'tree' };
  // The new password must be stored before the change is told: the renewal takes it from the
  // record, and uses the old values only to see whether the password differs.
  await sources.mutateRecords((records) => records.map((own) => ({ ...own, configValues })));
  tell({ type: 'updated', before });
  const channels = world.providers.read(liveCatalogDbProvider);
  const address = async () => {
    const [channel] = await channels.channelsByNumber(1, ['s1']);
    return channel?.streamUrl.toString();
  };
  await expect.poll(address).toContain('/live/anna/tree/');
  // Still the one run from syncNow, so the new address came from rewriting the stored streams and
  // not from reading the panel again.
  expect(world.runs()).toBe(1);
});

/** As another device does it. */
async function changePassword(password: string): Promise<void> {
  const before = (await world.record('s1'))!.configValues;
  const configValues = { ...before, password };
  const sources = world.providers.read(sourcesRepositoryProvider);
  await sources.mutateRecords((records) => records.map((own) => ({ ...own, configValues })));
  tell({ type: 'updated', before });
}

/** In the addresses of a channel and of a film. */
async function knownPasswords(): Promise<readonly (string | undefined)[]> {
  const { providers } = world;
  const titles = providers.read(searchIndexRepositoryProvider);
  const streams = [
    ...(await providers.read(liveCatalogDbProvider).channelsByNumber(1, ['s1'])),
    ...(await titles.entriesForSources(['s1'], { limit: 1 })),
  ];
  // A stream path ends in user, password and file, so the last part but one is the password:
  // /live/anna/tree/ followed by a file name gives tree.
  return streams.map(({ streamUrl }) => streamUrl?.path.split('/').at(-2));
}

test('a typing error in a password is corrected in all streams, also while they are still getting it', async () => {
  await world.coordinator.syncNow('s1');
  const channels = world.providers.read(liveCatalogDbProvider);
  const open = channels.openAnother.bind(channels);
  let goOn = (): void => undefined;
  const isHeld = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  // Holds the first renewal at the point where it opens the channels, after it has read typo from
  // the record. Later calls open at once, so a second renewal that didn't queue would overtake it.
  const opening = vi
    .spyOn(channels, 'openAnother')
    .mockImplementationOnce(() => isHeld.then(() => open()));
  await changePassword('typo');
  await vi.waitFor(() => expect(opening).toHaveBeenCalled());
  await changePassword('tree');
  // Whoever doesn't wait for the one before is through by then.
  for (let count = 0; count < 20; count++) await knownPasswords();
  // If the two renewals ran side by side, tree would be written first and the released one would
  // put typo over it. In the queue the second starts after the first has ended, and tree stays.
  goOn();
  await expect.poll(knownPasswords).toEqual(['tree', 'tree']);
});

test('a new password also reaches streams that the one before did not reach', async () => {
  await world.coordinator.syncNow('s1');
  const titles = world.providers.read(searchIndexRepositoryProvider);
  // Channels are rewritten before titles, so this failure strikes when the channels already have
  // the new password.
  vi.spyOn(titles, 'openAnother').mockRejectedValueOnce(new Error('disk I/O error'));
  await changePassword('typo');
  // The channel got typo, while the film kept the password it was read with.
  await expect.poll(knownPasswords).toEqual(['typo', 'lamp']);
  await changePassword('tree');
  // The film goes from lamp straight to tree: streams are found by source and folder, so it
  // doesn't matter that they missed the password in between.
  await expect.poll(knownPasswords).toEqual(['tree', 'tree']);
});

test('of a source that another device switched off its record alone stays', async () => {
  await world.coordinator.syncNow('s1');
  const sources = world.providers.read(sourcesRepositoryProvider);
  await sources.mutateRecords((records) => records.map((own) => ({ ...own, isActive: false })));
  tell({ type: 'updated', isActive: false });
  // An update of a source that is off resets its index, and the state returns to idle. The counts
  // are looked at after that.
  await vi.waitFor(async () => expect((await world.record('s1'))?.indexState).toBe('idle'));
  expect(await world.counts('s1')).toEqual({ titles: 0, channels: 0 });
});

test('a source that another device switched on is read once, and later than there', async () => {
  const sources = world.providers.read(sourcesRepositoryProvider);
  const switchTo = (isActive: boolean) =>
    sources.mutateRecords((records) => records.map((own) => ({ ...own, isActive })));
  const reload = () => world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  await switchTo(false);
  await reload();
  // From here two listeners can ask for a run: the background sync, which follows the list of
  // sources, and the reaction to the change.
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await world.time.pass(2000);
  await switchTo(true);
  tell({ type: 'updated' });
  await reload();
  await vi.waitFor(() => expect(world.coordinator.hasDelayedSync('s1')).toBe(true));
  await world.coordinator.idle();
  // The list already shows the source as switched on, yet the background sync must not read it
  // ahead of the delay.
  expect(world.runs()).toBe(0);
  await world.time.pass(remoteChangeDelayMs + remoteChangeExtraMs);
  await world.coordinator.idle();
  // One run in all, so both requests were joined.
  expect(world.runs()).toBe(1);
});

test('a device whose clock is slow waits no longer than others', async () => {
  // The change seems to come from an hour ahead. Added to the delay, that hour would keep the run
  // from starting within the time passed below.
  tell({ type: 'created', changedAt: new Date(world.time.now.getTime() + 3_600_000) });
  await vi.waitFor(() => expect(world.coordinator.hasDelayedSync('s1')).toBe(true));
  await world.time.pass(remoteChangeDelayMs + remoteChangeExtraMs);
  await world.coordinator.idle();
  expect(world.runs()).toBe(1);
});

test('of a source that another device deleted nothing stays', async () => {
  await world.coordinator.syncNow('s1');
  // The purge raises this revision as its last step, so once it has grown the titles and channels
  // have been dealt with.
  const revision = world.providers.read(liveCatalogRevisionProvider);
  const sources = world.providers.read(sourcesRepositoryProvider);
  sources.changes.send({ type: 'deleted', sourceId: 's1' });
  await vi.waitFor(() =>
    expect(world.providers.read(liveCatalogRevisionProvider)).toBeGreaterThan(revision),
  );
  expect(await world.counts('s1')).toEqual({ titles: 0, channels: 0 });
});
