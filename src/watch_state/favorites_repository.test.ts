/*
 * Checks favourites through the repository against a world made anew for each test: toggling,
 * separate profiles, merging the backend's list, and survival of a sudden end. Most tests compare
 * the stored favourites with the operations queued or the lists sent to listeners. The last one
 * builds a separate program and kills it repeatedly while it writes to the same database.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { buildProgram } from '../../test/build_program.ts';
import { type FavoritesRepository, favoritesRepositoryProvider } from './favorites_repository.ts';
import { favoriteOf } from './testing/records.ts';
import { createWatchStateWorld, type WatchStateWorld } from './testing/watch_state_world.ts';

let world: WatchStateWorld;
let favorites: FavoritesRepository;
beforeEach(async () => {
  world = await createWatchStateWorld();
  favorites = world.providers.read(favoritesRepositoryProvider);
});
afterEach(() => world.end());

/**
 * Counts from the world's present time, so repeated use adds up once `world.now` has been moved.
 */
const later = (minutes: number) => new Date(world.now.getTime() + minutes * 60_000);

test('a favourite that is removed and added again is the same one', async () => {
  const lists: string[][] = [];
  // Notes the ids in every list sent, so that the number of messages is checked as well as their
  // content.
  favorites.changes.listen((list) => lists.push(list.map(({ contentId }) => contentId)));
  const createdAt = new Date('2026-01-01T00:00:00.000Z');

  await favorites.toggle(favoriteOf('603', { createdAt, remoteId: 'r1' }));
  // Marks the row as 'pendingDelete' instead of deleting it, which is what lets the third toggle
  // find the old creation time and remote id.
  await favorites.toggle(favoriteOf('603'));
  expect(await favorites.isFavorite(favoriteOf('603'))).toBe(false);
  // Moves the clock so that the expected `updatedAt` can only come from the last toggle.
  world.now = later(5);
  const snapshot = { title: 'New title', provider: 'tmdb', mediaType: 'movie' };
  // Passes neither `createdAt` nor `remoteId` of its own choosing: the result must take both from
  // the stored row, and only the snapshot from here.
  await favorites.toggle(favoriteOf('603', { snapshot }));

  expect(await favorites.listFavorites()).toEqual([
    favoriteOf('603', { createdAt, remoteId: 'r1', updatedAt: world.now, snapshot }),
  ]);
  expect(lists).toEqual([['603'], [], ['603']]);
  expect(world.queued.map(({ action, identity }) => [action, identity.key])).toEqual(
    ['put', 'delete', 'put'].map((action) => [
      action,
      'content_id=603|media_type=movie|provider=tmdb',
    ]),
  );
});

test('two presses at once undo each other', async () => {
  // Both are started before either has finished. The work queue runs them in turn, so the second
  // finds the row of the first and removes it; if both read first, there would be two 'put'
  // operations.
  await Promise.all([favorites.toggle(favoriteOf('603')), favorites.toggle(favoriteOf('603'))]);
  expect(await favorites.listFavorites()).toEqual([]);
  expect(world.queued.map(({ action }) => action)).toEqual(['put', 'delete']);
});

test('each profile sees its own, a guest none, and a signed-out account leaves none behind', async () => {
  await favorites.toggle(favoriteOf('1'));
  world.user = { accountId: 'anna', profileId: 'parents' };
  await favorites.toggle(favoriteOf('2'));
  world.user = { accountId: 'bob', profileId: 'kids' };
  await favorites.toggle(favoriteOf('3'));
  world.user = undefined;
  // With nobody signed in there is no scope, so this toggle writes nothing, and '4' is missing
  // from the rows at the end.
  await favorites.toggle(favoriteOf('4'));
  expect(await favorites.listFavorites()).toEqual([]);
  expect(await favorites.isFavorite(favoriteOf('1'))).toBe(false);

  // Trimmed to 'anna', this removes '1' and '2' from two profiles. The blank id on the next line
  // must delete nothing, which leaves Bob's '3'.
  await favorites.deleteAllForAccount(' anna ');
  await favorites.deleteAllForAccount(' ');
  const rows = await (await world.database()).query('SELECT content_id FROM favorites');
  expect(rows).toEqual([{ content_id: '3' }]);
});

test("the backend's list does not overwrite what it has yet to hear of", async () => {
  const scope = { accountId: 'anna', profileId: 'parents' };
  const unsent = [
    favoriteOf('added', { syncState: 'pendingUpsert' }),
    favoriteOf('removed', { syncState: 'pendingDelete' }),
    favoriteOf('changed', { syncState: 'pendingUpsert' }),
  ];
  // 'gone' is synced and missing from the backend's list, so the merge should remove it. 'added'
  // is missing there too, but stays because it has yet to be sent.
  await favorites.store(scope, [...unsent, favoriteOf('gone', { syncState: 'synced' })]);
  // The differing `remoteId` and state would show up in the comparison if a remote copy replaced
  // an unsent one.
  const remote = ['removed', 'changed', 'new'].map((id) =>
    favoriteOf(id, { syncState: 'synced', remoteId: 'theirs' }),
  );
  await favorites.mergeRemoteFavorites(scope, remote);
  const stored = await favorites.listStored(scope);
  expect(stored.map(({ contentId }) => contentId).toSorted()).toEqual([
    'added',
    'changed',
    'new',
    'removed',
  ]);
  // Compares whole records, not only ids, so the pending states must have survived as well.
  expect(stored).toEqual(expect.arrayContaining(unsent));
});

test('a kill at any moment loses no finished change', async () => {
  const program = await buildProgram('src/watch_state/testing/endless_toggling.ts');
  let next = 0;
  // Eight runs, killed 0 to 49 milliseconds after their first output, so that the end falls on
  // different moments of a write.
  for (let kill = 0; kill < 8; kill++) {
    const writer = spawn(process.execPath, [program, world.path, String(next)], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    let said = '';
    writer.stdout.on('data', (text: Buffer) => (said += text.toString()));
    // Without this wait an early kill could hit the program before it has reported anything.
    await once(writer.stdout, 'data');
    setTimeout(() => writer.kill('SIGKILL'), kill * 7);
    await once(writer, 'close');
    // Takes the last complete line. Output '4\n5\n' splits into '4', '5' and '', giving 5; if it
    // breaks off as '4\n5', the unfinished 5 is ignored and 4 is used.
    const finished = Number(said.split('\n').at(-2));

    const ids = (await favorites.listFavorites()).map(({ contentId }) => Number(contentId));
    // Numbers begin at 0, so a last report of 5 requires at least 6 favourites. The upper bound
    // allows 7, for one that was stored but not yet reported when the kill came.
    expect(ids.length).toBeGreaterThan(finished);
    expect(ids.length).toBeLessThanOrEqual(finished + 2);
    // The next run continues after what is stored, since toggling an existing number would remove
    // it.
    next = ids.length;
  }
}, 60_000);
