import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import { liveCatalogRevisionProvider } from '../../live/providers/live_catalog_revision.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { deleteSource, setSourceActive } from './change_source.ts';
import { refreshSource } from './refresh_source.ts';
import { sourceGuidesProvider } from './source_guides.ts';

const guides = {
  deleteGuide: vi.fn<(id: string) => Promise<void>>(),
  refreshGuide: vi.fn<(id: string, options: { force: boolean }) => Promise<void>>(),
  invalidateGuideProviders: vi.fn<(id: string) => void>(),
};

let world: IndexingWorld;

beforeEach(async () => {
  guides.deleteGuide.mockReset().mockResolvedValue();
  guides.refreshGuide.mockReset().mockResolvedValue();
  world = await createIndexingWorld([
    overrideValue(deleteGuideUseCaseProvider, guides.deleteGuide),
    overrideValue(sourceGuidesProvider, guides),
  ]);
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
});

afterEach(() => world.end());

const nothing = { titles: 0, channels: 0 };

test('a deleted source leaves nothing, even when its guide does not go', async () => {
  guides.deleteGuide.mockRejectedValue(new Error('busy'));
  const revision = world.providers.read(liveCatalogRevisionProvider);
  await deleteSource(world.providers, 's1');
  expect(world.providers.read(sourcesNotifierProvider).value).toEqual([]);
  expect(world.queued.map(({ action }) => action)).toEqual(['put', 'delete']);
  await vi.waitFor(() =>
    expect(world.providers.read(liveCatalogRevisionProvider)).toBeGreaterThan(revision),
  );
  expect(await world.counts('s1')).toEqual(nothing);
  expect(guides.deleteGuide).toHaveBeenCalledWith('s1');
});

test('a source that is switched off keeps its record only, and is read again when it is on', async () => {
  await setSourceActive(world.providers, 's1', false);
  await vi.waitFor(async () => expect((await world.record('s1'))?.indexState).toBe('idle'));
  expect(await world.counts('s1')).toEqual(nothing);
  expect(guides.deleteGuide).toHaveBeenCalledWith('s1');

  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 9 });
  expect(guides.refreshGuide.mock.calls).toEqual([['s1', { force: false }]]);
});

test('a source that is switched off and on at once keeps what is read then', async () => {
  await setSourceActive(world.providers, 's1', false);
  await setSourceActive(world.providers, 's1', true);
  await world.coordinator.idle();
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 9 });
  expect((await world.record('s1'))?.indexState).toBe('ready');
});

test('after a change of its account a source is read anew, if need be later', async () => {
  await refreshSource(world.providers, 's1', { refreshGuide: true, delayMs: 60_000 });
  expect(await world.counts('s1')).toEqual(nothing);
  await world.time.pass(59_999);
  expect([world.runs(), guides.refreshGuide.mock.calls]).toEqual([1, []]);
  await world.time.pass(1);
  await world.coordinator.idle();
  expect([world.runs(), guides.refreshGuide.mock.calls]).toEqual([2, [['s1', { force: true }]]]);
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 9 });

  guides.deleteGuide.mockRejectedValue(new Error('busy'));
  await expect(refreshSource(world.providers, 's1', { refreshGuide: true })).rejects.toThrow(
    'busy',
  );
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 9 });
});
