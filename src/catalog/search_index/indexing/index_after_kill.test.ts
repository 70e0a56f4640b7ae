/*
 * Kills a program that indexes playlists, then checks that the data folder it leaves behind can
 * still be used. Each round starts the program on the same folder, kills it a little later than
 * the round before, and opens a new host there. Both sources are then indexed again, the full text
 * tables are checked, and channels and titles are counted. As the folder is kept between rounds,
 * each one also builds on what the earlier ones left.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { createHost } from '../../../../host/create_host.ts';
import { buildProgram } from '../../../../test/build_program.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { checkIndex } from '../../../app/storage/testing/source_database_world.ts';
import { LiveCatalogDb } from '../../../live/catalog/live_catalog_db.ts';
import { SearchIndexRepository } from '../search_index_repository.ts';
import { indexPlaylist } from './testing/index_playlist.ts';

const TITLES = 1500;

/** Titles of three groups, of which the last gets its language from the others, and a channel. */
function playlist(word: string): string {
  // The index modulo 3 deals 500 titles to each group. "More" names no language, so its titles
  // count as French only if that was worked out from the rest of the source.
  const titles = Array.from({ length: TITLES }, (_, index) => {
    const group = ['Films VF', 'VOD VF', 'More'][index % 3];
    return `#EXTINF:-1 group-title="${group}",${word} x${index} 720p\nhttp://h.test/${word}${index}.mkv`;
  });
  return ['#EXTM3U', ...titles, `#EXTINF:-1,${word} live`, `http://h.test/${word}.ts`].join('\n');
}

test('after a kill at any moment of a run, all sources can be indexed and searched', async () => {
  const program = await buildProgram(
    'src/catalog/search_index/indexing/testing/endless_indexing.ts',
  );
  const folder = await mkdtemp(join(tmpdir(), 'orvy-index-'));
  const server = await StandInServer.start();
  // The path becomes the word in the titles, so "/before2" and "/after2" give playlists whose rows
  // can be told apart.
  server.serve(/^\/\w+$/, ({ path }) => ({ body: playlist(path.slice(1)) }));
  for (let kill = 0; kill < 6; kill++) {
    const app = spawn(process.execPath, [program, folder, `${server.origin}/before${kill}`], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    await once(app.stderr, 'data');
    // The delay runs from the first output on stderr, not from the start of the process: 0, 40, 80
    // and so on up to 200 ms.
    setTimeout(() => app.kill('SIGKILL'), kill * 40);
    await once(app, 'close');

    const host = await createHost({ dataFolder: folder });
    for (const sourceId of ['s2', 's1']) {
      const result = await indexPlaylist(host, sourceId, `${server.origin}/after${kill}`);
      expect(result).toMatchObject({ titles: TITLES, liveChannels: 1 });
    }
    const access = { host, supportPath: async () => (await host.files.folders()).support };
    const index = new SearchIndexRepository(access);
    const catalog = new LiveCatalogDb(access);
    await checkIndex(index, 'search_index_fts_v2');
    await checkIndex(catalog, 'live_channels_fts');
    const count = async (word: string): Promise<number[]> => {
      const sourceIds = ['s1', 's2'];
      const groupKeys = new Set(['Ungrouped']);
      const live = await catalog.search({ text: word, sourceIds, groupKeys, includeAdult: true });
      // The limit is far above the 3000 titles expected, so surplus rows would show in the count.
      const titles = await index.searchTitles('movie', [word], sourceIds, { limit: 9999 });
      return [live.length, titles.filter(({ languageCodes }) => languageCodes.has('fr')).length];
    };
    // Each of the two sources has one channel and 1500 titles, all of them French, including those
    // of "More".
    expect(await count(`after${kill}`)).toEqual([2, 2 * TITLES]);
    expect(await count('before')).toEqual([0, 0]);
    // Both databases are closed before the host through which they were opened.
    await Promise.all([index.close(), catalog.close()]);
    await host.close();
  }
  await server.close();
  await rm(folder, { recursive: true });
}, 120_000);
