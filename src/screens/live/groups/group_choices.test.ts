/*
 * Drives GroupChoices over a live world with one source, and compares what it shows with the
 * groups that the live page's index gives. Each test starts with Cinema, Music and News, all
 * visible. Tests that index again also load a new entry, since choices keeps the one it was made
 * with.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keyValueStoreProvider } from '../../../core/storage/key_value_store.ts';
import { liveCatalogIndexProvider } from '../../../live/groups/live_catalog_index_provider.ts';
import { createLiveWorld, type LiveWorld } from '../../../live/testing/live_world.ts';
import { GroupChoices } from './group_choices.ts';
import { loadLiveGroupsSourceEntries } from './live_groups_source_entry.ts';

let world: LiveWorld;
let choices: GroupChoices;
const tellFailure = vi.fn<(error: unknown) => void>();

beforeEach(async () => {
  // The mock outlives the single test, so its calls are cleared; one test counts on exactly one.
  tellFailure.mockReset();
  world = await createLiveWorld();
  await world.index(
    's1',
    ['Cinema', 'Music', 'News'].map((groupName) => ({ groupName })),
  );
  const [entry] = await loadLiveGroupsSourceEntries(world.providers);
  choices = new GroupChoices(world.providers, entry!, tellFailure);
});
afterEach(() => world.end());

/** What the manager shows, with hidden groups in brackets. */
const shown = () =>
  choices.groups.map((group) => (choices.isVisible(group) ? group.name : `(${group.name})`));
const onLivePage = async () =>
  (await world.providers.read(liveCatalogIndexProvider.future)).groups.map(({ name }) => name);
const group = (name: string) => choices.groups.find((each) => each.name === name)!;

test('hidden and moved groups show at once, and so does live television', async () => {
  // Neither change is awaited before shown() is read: both must show while they are still being
  // saved. Cinema, Music, News turned round is News, Music, Cinema, with Music in brackets.
  const kept = Promise.all([
    choices.setVisible(group('Music'), false),
    choices.reorder(choices.groups.toReversed()),
  ]);
  expect(shown()).toEqual(['News', '(Music)', 'Cinema']);
  await kept;
  expect(await onLivePage()).toEqual(['News', 'Cinema']);
  await choices.setAllVisible(false);
  expect(choices.visibleCount).toBe(0);
  expect(await onLivePage()).toEqual([]);
});

test('groups that nobody has ordered stand where live television has them', async () => {
  await world.index(
    's1',
    ['|FR| CANAL+', 'Arts', 'Sport'].map((groupName) => ({ groupName })),
  );
  const [entry] = await loadLiveGroupsSourceEntries(world.providers);
  const names = entry?.groups.map(({ name }) => name);
  // The name loses its leading bar and sorts under F, so the group that was indexed first comes
  // second.
  expect(names).toEqual(['Arts', 'FR| CANAL+', 'Sport']);
  expect(names).toEqual(await onLivePage());
});

test('a group counts the channels that people see in it', async () => {
  // Four channels, one of them for adults, count as 3.
  await world.index('s1', [{}, {}, {}, { isAdult: true }]);
  const [entry] = await loadLiveGroupsSourceEntries(world.providers);
  expect(entry?.groups.map(({ channelCount }) => channelCount)).toEqual([3]);
});

test('a change that could not be kept is told and taken back, and no other with it', async () => {
  const store = world.providers.read(keyValueStoreProvider);
  const write = vi.spyOn(store, 'writeStoredString');
  // Only the next write fails, which is the one for Music; later ones reach the store again.
  write.mockRejectedValueOnce(new Error('The disk is full'));
  const changes = [
    choices.setVisible(group('Music'), false),
    choices.setVisible(group('News'), false),
  ];
  // Both groups are hidden before either write has ended, which leaves Cinema alone.
  expect(choices.visibleCount).toBe(1);
  await Promise.all(changes);
  expect(shown()).toEqual(['Cinema', 'Music', '(News)']);
  expect(tellFailure).toHaveBeenCalledOnce();

  write.mockRejectedValueOnce(new Error('The disk is full'));
  // The failed order gives way to the former one, and News stays hidden from the change before.
  await choices.reorder(choices.groups.toReversed());
  expect(shown()).toEqual(['Cinema', 'Music', '(News)']);
  expect(await onLivePage()).toEqual(['Cinema', 'Music']);
});
