/*
 * Checks what remains of a source after it is deleted, switched off and on, or reached in another
 * way on this device. Each test starts with a panel that has been read once, calls the function
 * under test, and compares the stored rows, the guide and the number of runs. Much of the removal
 * goes on after those functions have returned, so several checks wait for a sign that it has
 * ended.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import { epgGuideTargetsProvider } from '../../live/epg/guides/epg_guides.ts';
import { asyncProvider, override, provider } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { guideRefreshCoordinatorProvider } from '../guides/guide_refresh_coordinator.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { deleteSource, setSourceActive } from './change_source.ts';
import { refreshSource } from './refresh_source.ts';

const deleteGuide = vi.fn<() => void>();

let world: IndexingWorld;

beforeEach(async () => {
  // The first test makes this mock throw on every call, which would otherwise carry over into the
  // later tests.
  deleteGuide.mockReset();
  world = await createIndexingWorld([
    override(
      signedInSessionProvider,
      asyncProvider(() => sessionOf('anna')),
    ),
    override(
      deleteGuideUseCaseProvider,
      provider((ref) => async (id) => {
        // Called before the real deletion, so when the mock throws, the guide stays stored and the
        // caller gets a rejected promise.
        deleteGuide();
        await ref.read(epgRepositoryProvider).deleteGuide(id);
      }),
    ),
  ]);
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
});

afterEach(() => world.end());

const readGuide = () => world.providers.read(guideRefreshCoordinatorProvider).refreshGuide('s1');

/** What is stored of its guide, and how often that was downloaded. */
async function guide() {
  // The channel count comes from the database and the downloads from the server's log, so a guide
  // that is merely kept can be told from one that was fetched again.
  const targets = await world.providers.read(epgGuideTargetsProvider.future);
  const [status] = await world.providers.read(epgRepositoryProvider).guideStatuses(targets);
  const downloads = world.server.requestsTo('/xmltv.php').length;
  return { channels: status?.channelCount, downloads };
}

const nothing = { titles: 0, channels: 0 };
/**
 * What the panel holds after one full reading. A partly emptied or partly read source matches
 * neither this nor nothing.
 */
const everything = { titles: 5, channels: 11 };

test('a deleted source leaves nothing, even when its guide does not go', async () => {
  deleteGuide.mockThrow(new Error('busy'));
  const revision = world.providers.read(liveCatalogRevisionProvider);
  await deleteSource(world.providers, 's1');
  expect(world.providers.read(sourcesNotifierProvider).value).toEqual([]);
  expect(world.queued.map(({ action }) => action)).toEqual(['put', 'delete']);
  // deleteSource returns while the purge is still running. The purge raises this revision last,
  // and does so even though the guide's deletion failed.
  await vi.waitFor(() =>
    expect(world.providers.read(liveCatalogRevisionProvider)).toBeGreaterThan(revision),
  );
  expect(await world.counts('s1')).toEqual(nothing);
});

test('a source that is switched off keeps its record only, and is read again when it is on', async () => {
  await readGuide();
  await setSourceActive(world.providers, 's1', false);
  // Switching off doesn't wait for the index to be reset, so the test does.
  await vi.waitFor(async () => expect((await world.record('s1'))?.indexState).toBe('idle'));
  expect(await world.counts('s1')).toEqual(nothing);
  const database = await world.providers.read(epgRepositoryProvider).database();
  await vi.waitFor(async () => expect(await database.query('SELECT * FROM epg_meta')).toEqual([]));

  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  expect(await world.counts('s1')).toEqual(everything);
  // Switching on doesn't force the guide, but the stored one was deleted, so it is downloaded
  // again: once by readGuide and once here, 2 in all.
  await vi.waitFor(async () => expect(await guide()).toEqual({ channels: 10, downloads: 2 }));
});

test('a source that is switched off and on at once keeps what is read then', async () => {
  await setSourceActive(world.providers, 's1', false);
  // The reset begun by switching off may still be under way here. It must not end after the new
  // reading and empty what that stored, so all rows have to be there and the state has to be
  // ready.
  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  expect(await world.counts('s1')).toEqual(everything);
  expect((await world.record('s1'))?.indexState).toBe('ready');
});

test('after a change of its account a source keeps what is there until it is read anew, if need be later', async () => {
  await readGuide();
  await refreshSource(world.providers, 's1', { refreshGuide: true, delayMs: 60_000 });
  // One millisecond before the delay ends. The single run is the one from the setup, and the
  // single download the one from readGuide.
  await world.time.pass(59_999);
  expect([world.runs(), await world.counts('s1')]).toEqual([1, everything]);
  expect(await guide()).toEqual({ channels: 10, downloads: 1 });
  // An app that ends now makes up for it at its next start.
  expect(world.coordinator.needsIndexingNow((await world.record('s1'))!)).toBe(true);

  // The last millisecond sets off both the sync and the guide refresh, which were given the same
  // delay.
  await world.time.pass(1);
  await world.coordinator.idle();
  expect([world.runs(), await world.counts('s1')]).toEqual([2, everything]);
  await vi.waitFor(async () => expect(await guide()).toEqual({ channels: 10, downloads: 2 }));
});

test('a guide goes when its source no longer names one', async () => {
  await world.addPlaylist('s2', ['One']);
  const sources = world.providers.read(sourcesRepositoryProvider);
  const epgUrl = `${world.server.origin}/xmltv.php?username=anna&password=lamp`;
  await sources.editSource('s2', (record) => ({ ...record, epgUrl }));
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  await refreshSource(world.providers, 's2', { refreshGuide: true });
  const database = await world.providers.read(epgRepositoryProvider).database();
  const stored = () => database.query('SELECT guide_id FROM epg_meta');
  // The guide is refreshed without anyone waiting for it, so its row may appear after
  // refreshSource has returned.
  await vi.waitFor(async () => expect(await stored()).toEqual([{ guide_id: 's2' }]));

  await sources.editSource('s2', (record) => ({ ...record, epgUrl: undefined }));
  await refreshSource(world.providers, 's2', { refreshGuide: true });
  // No polling is needed here: with no guide address left, refreshSource awaits the deletion
  // before it goes on.
  expect(await stored()).toEqual([]);
});
