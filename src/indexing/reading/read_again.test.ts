/*
 * Compares two ways to the same stored rows: one lasting folder reads ten changing playlists in
 * turn, while a fresh folder reads each of them just once. After every reading the search tables
 * are checked and the rows of both folders must be equal. `read` opens a host and closes it again,
 * so the readings of the lasting folder share its files but no open database. The playlists follow
 * a fixed sequence of numbers, so a failure can be repeated.
 */
import { expect, test } from 'vitest';
import { createHost } from '../../../host/create_host.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { SearchIndexRepository } from '../../catalog/search_index/search_index_repository.ts';
import { checkIndex } from '../../core/storage/source_database/testing/source_database_world.ts';
import { LiveCatalogDb } from '../../live/catalog/live_catalog_db.ts';
import { indexPlaylist } from './testing/index_playlist.ts';

const READINGS = 10;
const ENTRIES = 150;
const CHANGES = 8;
/** What the tag of a group says of its language is true of all titles that have it. */
const GROUPS = ['QQ| Films Deutsch', 'QQ| Films English', 'VOD VF', 'More'];
const NAMES = ['QQ - Harbour', 'The Lamp', 'AVATAR: Fire', 'Le Film VOSTFR', 'IT - Jaws'];
const PLACES = ['live/*.ts', 'movie/*.mkv', 'series/S01E01/*.mkv'];

/** Lists in which entries come, go, change, double and move, and groups get other names. */
function* changingPlaylists(): Generator<string> {
  let last = 1;
  const below = (limit: number): number => {
    // The product stays below 2^53 and is therefore exact. Starting from 1, the first two values
    // are 48271 and 182605794; modulo 5 and 40 they give 1 and 34, so the first entry is named
    // "The Lamp 34".
    last = (last * 48_271) % 2_147_483_647;
    return last % limit;
  };
  const pick = (texts: readonly string[]): string => texts[below(texts.length)] ?? '';
  const makeName = (): string => `${pick(NAMES)} ${below(40)}`;
  const makeEntry = () => ({
    name: makeName(),
    group: below(3),
    number: below(20),
    url: `http://h.test/${pick(PLACES).replace('*', String(below(1e9)))}`,
  });
  const entries = Array.from({ length: ENTRIES }, makeEntry);
  const groups = GROUPS.slice(0, 3);
  for (;;) {
    const lines = entries.map(({ name, group, number, url }) => {
      // The remainder is 0 to 8, which keeps the episode at two digits: number 19 becomes
      // `S01E01`.
      const title = url.includes('series') ? `${name} S01E0${number % 9}` : name;
      return `#EXTINF:-1 tvg-chno="${number}" group-title="${groups[group]}",${title}\n${url}`;
    });
    yield ['#EXTM3U', ...lines].join('\n');
    // This renames a group for all its entries at once. The name may be one that another group
    // already has, so two groups can merge.
    groups[below(3)] = pick(GROUPS);
    for (let change = below(CHANGES); change > 0; change--) {
      // Should the list have run empty, `below(0)` is NaN, which `splice` takes as 0, and a new
      // entry stands in for the missing one.
      const [entry = makeEntry()] = entries.splice(below(entries.length), 1);
      // The entry is dropped, joined by a new one, renamed at the same address, or only moved.
      const news = [[], [entry, makeEntry()], [{ ...entry, name: makeName() }], [entry]][below(4)];
      entries.splice(below(entries.length), 0, ...(news ?? []));
      // The same address gets another name at the end of the list, even if its entry was just
      // dropped.
      if (below(4) === 0) entries.push({ ...entry, name: makeName() });
    }
  }
}

test('a playlist that was read again and again is stored as one that is read for the first time', async () => {
  const server = await StandInServer.start();
  let body = '';
  server.serve('/list', () => ({ body }));
  const read = async (dataFolder: string) => {
    const host = await createHost({ dataFolder });
    const access = { host, supportPath: async () => (await host.files.folders()).support };
    const index = new SearchIndexRepository(access);
    const catalog = new LiveCatalogDb(access);
    await indexPlaylist(host, 's1', `${server.origin}/list`);
    await checkIndex(index, 'search_index_fts_v2');
    await checkIndex(catalog, 'live_channels_fts');
    const tables = [
      await (await index.open()).query('SELECT * FROM search_index_entries ORDER BY id'),
      await (await catalog.open()).query('SELECT * FROM live_channels ORDER BY rowid'),
    ];
    await Promise.all([index.close(), catalog.close()]);
    await host.close();
    // The time of indexing differs between the two folders, so it is left out of the comparison.
    return tables.map((rows) => rows.map((row) => ({ ...row, last_indexed_at: undefined })));
  };
  const playlists = changingPlaylists();
  const folder = await temporaryFolder();
  for (let reading = 0; reading < READINGS; reading++) {
    body = String(playlists.next().value);
    // In the first round both folders are empty; only from the second on does the left one update
    // rows it already has.
    expect(await read(folder)).toEqual(await read(await temporaryFolder()));
  }
  await server.close();
});
