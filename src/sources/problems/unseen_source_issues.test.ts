/*
 * Checks when a source's problem counts as news, with the real providers working together on a
 * test world. Before each test a failed source is stored; the first two tests then change its
 * state, mark it as seen or let it wait, and read which ids are unseen. becomes() writes to the
 * repository first, then reloads the list, then waits for the active sources, so that the checks
 * after it meet the new state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sourceIndexWaitProvider } from '../progress/source_index_waits.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { activeSourcesProvider } from '../store/active_sources.ts';
import { sourcesNotifierProvider } from '../store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../store/sources_repository.ts';
import { sourceOf } from '../testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../testing/sources_world.ts';
import { sourceIssueSeenProvider } from './source_issue_seen.ts';
import { unseenSourceIssuesProvider } from './unseen_source_issues.ts';

const SEEN_KEY = 'orvy_source_issue_seen';
const failed = sourceOf('s1', { indexState: 'error', lastIndexError: 'TIMEOUT' });

let world: SourcesWorld;

beforeEach(async () => {
  world = await createSourcesWorld();
  world.providers.listen(unseenSourceIssuesProvider, () => undefined);
  await world.providers.read(sourcesRepositoryProvider).upsertSource(failed);
});

afterEach(() => world.end());

const ids = (sources: readonly SourceRecord[]) => sources.map(({ id }) => id);
const unseen = () => ids(world.providers.read(unseenSourceIssuesProvider));
const stored = async () => (await world.host.preferences.readAll())[SEEN_KEY];

async function becomes(indexState: SourceRecord['indexState']): Promise<void> {
  await world.providers
    .read(sourcesRepositoryProvider)
    .updateRuntimeState(failed.id, (record) => ({ ...record, indexState }));
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  await world.providers.read(activeSourcesProvider.future);
}

test('a problem is news until it was seen, and again after the source was well', async () => {
  await becomes('error');
  await vi.waitFor(() => expect(unseen()).toEqual(['s1']));
  // The second source has no index problem, so markSeen leaves it out and only s1 is stored.
  await world.providers.read(sourceIssueSeenProvider.notifier).markSeen([failed, sourceOf('s2')]);
  expect(unseen()).toEqual([]);
  expect(await stored()).toBe('{"s1":"error:TIMEOUT"}');

  await becomes('ready');
  // forgetSolved runs without being awaited, so the store is polled until s1 is gone from it.
  await vi.waitFor(async () => expect(await stored()).toBe('{}'));
  await becomes('error');
  expect(unseen()).toEqual(['s1']);
});

test('a source that waits for its next try has no problem to show yet', async () => {
  await becomes('error');
  const waits = world.providers.read(sourceIndexWaitProvider.notifier);
  waits.set('s1', { reason: 'connectionLimit', since: new Date(0) });
  // Until the seen problems are loaded the list is empty anyway, and the next check would prove
  // nothing.
  await vi.waitFor(() => expect(world.providers.read(sourceIssueSeenProvider).hasValue).toBe(true));
  expect(unseen()).toEqual([]);
  // The wait has another reason, connectionLimit, so this leaves it standing; clearing without a
  // reason ends it.
  waits.clear('s1', 'playback');
  expect(unseen()).toEqual([]);
  waits.clear('s1');
  expect(unseen()).toEqual(['s1']);
});

test('a damaged memory of seen problems shows them again', async () => {
  const damaged = await createSourcesWorld();
  // The text breaks off in the middle, so JSON.parse throws and even the readable part about s1 is
  // given up.
  await damaged.host.preferences.write(SEEN_KEY, '{"s1":"error:TIMEOUT","s2":7');
  expect(await damaged.providers.read(sourceIssueSeenProvider.future)).toEqual(new Map());
  await damaged.end();
});
