/*
 * Checks what a stored channel is taken for after its playlist has changed addresses, names or
 * both. Each test gets a new database, into which "find" writes only the present playlist, so the
 * stored channel is known by nothing but its old id and name. The cases weigh the two clues
 * against each other: the stream's name at the end of the address, and what the channel is called.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { findMovedChannels, type StoredChannel } from './find_moved_channels.ts';
import { LiveCatalogDb } from './live_catalog_db.ts';
import { channelOf, replaceBy } from './testing/channels.ts';

let world: SourceDatabaseWorld;
let catalog: LiveCatalogDb;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
  catalog = new LiveCatalogDb(world.access);
});
afterEach(() => world.end());

/**
 * ":m3u_" marks an id that holds an address; without it the channel would be passed over. What
 * stands before it, "s1", is the source.
 */
const idOf = (address: string) => `s1:m3u_http://${address}`;

/** What a stored channel is now in a playlist of these, by their addresses. Spare copies have a group of their own. */
async function find(
  { id, name }: StoredChannel,
  present: Readonly<Record<string, string>>,
): Promise<string | undefined> {
  const channels = Object.entries(present).map(([address, called]) =>
    channelOf(called, { id: idOf(address), groupName: address.includes('9') ? 'Spare' : 'All' }),
  );
  await replaceBy(catalog, channels);
  const moved = await findMovedChannels(catalog, [{ id: idOf(id), name }]);
  return moved.get(idOf(id))?.id.replace(idOf(''), '');
}

test.each([
  ['a.tv/anna/old/7.ts', 'b.tv/anna/new/', '7.ts'],
  ['a.tv/live/anna/old/7.ts', 'a.tv/live/anna/old/', '7.m3u8'],
  ['a.tv/anna/old/7', 'a.tv/anna/new/', '7'],
  ['a.tv/play/7.ts?token=a/b', 'a.tv/play/', '7.ts?token=c/d'],
  ['a.tv/play/7?token=a', 'a.tv/play/', '7?token=b'],
  ['a.tv/old/bbc1/index.m3u8', 'a.tv/new/', 'bbc1/index.m3u8?token=a'],
  ['a.tv/7/playlist.m3u8', 'b.tv/', '7/playlist.m3u8'],
])('a renamed channel is found again whose stream was %s and is %s%s', async (id, folder, end) => {
  // For "7.ts" the list has "7.ts", "71.ts" and "2.ts". The first two are called alike and none is
  // called as before, so only the whole number can decide; its beginning also fits "71".
  const present = {
    [folder + end]: 'UK | BBC 1 ᴴᴰ',
    [folder + end.replace(/7|1/, '$&1')]: 'UK | BBC 1 ᴴᴰ',
    [folder + end.replace(/7|1/, '2')]: 'UK | BBC 2 ᴴᴰ',
  };
  expect(await find({ id, name: 'UK: BBC One HD' }, present)).toBe(folder + end);
});

test.each(['UK: BBC One FHD', 'UK: BBC One HD Backup', 'IE: BBC One HD'])(
  'a channel is found again after a new login that is called %s now',
  async (name) => {
    // The second channel is needed: a folder counts only if it holds more than half, (count + 1) /
    // 2, and a single channel would give 1 <= 1, so its number would never be looked up.
    const present = { 'a.tv/anna/new/7.ts': name, 'a.tv/anna/new/8.ts': 'UK: ITV HD' };
    const stored = { id: 'a.tv/anna/old/7.ts', name: 'UK: BBC One HD' };
    expect(await find(stored, present)).toBe('a.tv/anna/new/7.ts');
  },
);

test.each(['UK: BBC Two HD', 'UK: BBC One +1 HD', 'UK: BBC One+ HD'])(
  'a channel is not taken for %s, which has its number after a new login',
  async (name) => {
    const present = { 'a.tv/anna/new/7.ts': name, 'a.tv/anna/new/8.ts': 'UK: ITV HD' };
    const stored = { id: 'a.tv/anna/old/7.ts', name: 'UK: BBC One HD' };
    expect(await find(stored, present)).toBeUndefined();
  },
);

// In the second case number 7 is the same station, but 8 in the same group still has the exact old
// name and wins. In the third that name is only in the group "Spare", so the number wins.
test.each([
  ['was numbered anew', { 7: 'BBC Two', 8: 'BBC One' }, 8],
  ['was numbered anew, from one version to the next', { 7: 'BBC One FHD', 8: 'BBC One' }, 8],
  ['calls a spare copy as before', { 7: 'BBC One FHD', 9: 'BBC One' }, 7],
])('where a list %s before a new login, a channel stays what it was', async (_, names, number) => {
  const present = Object.fromEntries(
    Object.entries(names).map(([stream, name]) => [`a.tv/anna/new/${stream}.ts`, name]),
  );
  const stored = { id: 'a.tv/anna/old/7.ts', name: 'BBC One' };
  expect(await find(stored, present)).toBe(`a.tv/anna/new/${number}.ts`);
});

test('a channel that shows another match each day is known by its number when only its form changes', async () => {
  const present = { 'a.tv/1.m3u8': 'Rome - Milan', 'a.tv/2.m3u8': 'No event' };
  expect(await find({ id: 'a.tv/1.ts', name: 'Paris - Lyon' }, present)).toBe('a.tv/1.m3u8');
});

// In the first case neither folder holds more than one of two channels, so numbers aren't asked.
// In the second both addresses end in "play" once their options are cut off, and a name that
// occurs twice stands for none.
test.each([
  [
    'each channel has a folder of its own',
    'a.tv/old/720.m3u8',
    'a.tv/one/720.m3u8',
    'a.tv/two/720.m3u8',
  ],
  [
    'only options tell channels apart',
    'a.tv/play?id=7',
    'a.tv/play?id=17&t=a',
    'a.tv/play?id=8&t=a',
  ],
])('where %s, the end of an address alone tells none', async (_, id, one, two) => {
  const present = { [one]: 'UK | BBC 2', [two]: 'UK | BBC 1' };
  expect(await find({ id, name: 'UK: BBC One' }, present)).toBeUndefined();
});

test('without a name the number of its stream tells a channel, in whatever form it comes', async () => {
  const present = { 'a.tv/new/7.m3u8?t=a': 'BBC 1', 'a.tv/new/71.m3u8?t=a': 'BBC 2' };
  expect(await find({ id: 'a.tv/old/7.ts' }, present)).toBe('a.tv/new/7.m3u8?t=a');
});
