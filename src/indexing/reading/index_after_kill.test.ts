/*
 * Checks that a process killed while it indexes leaves both databases usable. A separate program
 * indexes into a temporary folder and is killed at different moments of a run. The test then opens
 * the same folder itself, counts the rows, indexes both sources anew, and checks the search tables
 * and what a search finds. The folder is kept from one kill to the next, so later rounds start
 * from what the earlier ones left.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { createHost } from '../../../host/create_host.ts';
import { buildProgram } from '../../../test/build_program.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { SearchIndexRepository } from '../../catalog/search_index/search_index_repository.ts';
import {
  checkIndex,
  countRows,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import { LiveCatalogDb } from '../../live/catalog/live_catalog_db.ts';
import { indexPlaylist } from './testing/index_playlist.ts';

const TITLES = 1500;
const CHANNELS = 500;
/** How long after the first rows of a run the app is killed; the first time no others come. */
const KILLS_AFTER_MS = [0, 0, 40, 120];

/** Channels, and titles of three groups, of which the last gets its language from the others. */
function playlist(word: string): string {
  const titles = Array.from({ length: TITLES }, (_, index) => {
    // The 1500 titles fall evenly into three groups of 500. "More" carries no mark of a language,
    // so its titles show whether the language was taken over from the others.
    const group = ['Films VF', 'VOD VF', 'More'][index % 3];
    return `#EXTINF:-1 group-title="${group}",${word} x${index} 720p\nhttp://h.test/${word}${index}.mkv`;
  });
  const channels = Array.from(
    { length: CHANNELS },
    (_, index) => `#EXTINF:-1,${word} live ${index}\nhttp://h.test/${word}${index}.ts`,
  );
  return ['#EXTM3U', ...titles, ...channels].join('\n');
}

/** The first half, and then nothing for as long as anybody waits. */
async function* halfOf(text: string): AsyncGenerator<Uint8Array> {
  yield Buffer.from(text.slice(0, text.length / 2));
  // A promise that is never settled holds the response open, so the run can't finish and the kill
  // is sure to hit it halfway.
  await new Promise(() => undefined);
}

test('after a kill at any moment of a run, all sources can be indexed and searched', async () => {
  const program = await buildProgram('src/indexing/reading/testing/endless_indexing.ts');
  const folder = await mkdtemp(join(tmpdir(), 'orvy-index-'));
  const server = await StandInServer.start();
  server.serve(/^\/\w+$/, ({ path }) => {
    const text = playlist(path.slice(1));
    // The first request for /before0 gets the whole list, so one source is stored; those after it
    // get half.
    const isHalf = path === '/before0' && server.requestsTo(path).length > 1;
    return { body: isHalf ? halfOf(text) : text };
  });
  for (const [kill, afterMs] of KILLS_AFTER_MS.entries()) {
    const app = spawn(process.execPath, [program, folder, `${server.origin}/before${kill}`], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    let said = '';
    app.stderr.on('data', (text: Buffer) => (said += text.toString()));
    // The output is gathered because a chunk may hold part of a line or several lines.
    await expect.poll(() => said, { timeout: 60_000 }).toContain('run 2');
    setTimeout(() => app.kill('SIGKILL'), afterMs);
    // The listener is in place before the timer can fire, even at 0 ms. Waiting for the close
    // makes sure that the process is gone before its databases are opened here.
    await once(app, 'close');

    const host = await createHost({ dataFolder: folder });
    const access = { host, supportPath: async () => (await host.files.folders()).support };
    const index = new SearchIndexRepository(access);
    const catalog = new LiveCatalogDb(access);
    const count = async (): Promise<number[]> => [
      await countRows(await index.open(), 'search_index_entries'),
      await countRows(await catalog.open(), 'live_channels'),
    ];
    // In the first round the second run stops at half a list, so 1500 titles and 500 channels are
    // stored. Later rounds start with two full sources: 3000 and 1000.
    const sources = kill === 0 ? 1 : 2;
    expect(await count()).toEqual([sources * TITLES, sources * CHANNELS]);

    for (const sourceId of ['s2', 's1']) {
      const result = await indexPlaylist(host, sourceId, `${server.origin}/after${kill}`);
      expect(result).toMatchObject({ titles: TITLES, liveChannels: CHANNELS });
    }
    // The same numbers as for two full sources: the new rows took the place of the old ones and
    // did not join them.
    expect(await count()).toEqual([2 * TITLES, 2 * CHANNELS]);
    await checkIndex(index, 'search_index_fts_v2');
    await checkIndex(catalog, 'live_channels_fts');
    const find = async (word: string): Promise<number[]> => {
      const sourceIds = ['s1', 's2'];
      const groupKeys = new Set(['Ungrouped']);
      const live = await catalog.search({ text: word, sourceIds, groupKeys, includeAdult: true });
      const titles = await index.searchTitles('movie', [word], sourceIds, { limit: 9999 });
      return [titles.filter(({ languageCodes }) => languageCodes.has('fr')).length, live.length];
    };
    // All 3000 titles must count as French, also the 1000 of "More"; the limit of 9999 is high
    // enough not to cut them. Of the 1000 channels that carry the word, the search answers with
    // 200.
    expect(await find(`after${kill}`)).toEqual([2 * TITLES, 200]);
    // The words of the killed program must be gone from the search tables too, not just from the
    // rows.
    expect(await find('before')).toEqual([0, 0]);
    await Promise.all([index.close(), catalog.close()]);
    await host.close();
  }
  await server.close();
  await rm(folder, { recursive: true });
}, 120_000);
