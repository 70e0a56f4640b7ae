/*
 * Kills a process with SIGKILL while it replaces the rows of a source, then opens the same files
 * from here. Whatever the moment, the old or new rows must be there in full, and staged leftovers
 * must not hinder the next replace or the search. Each round leaves its rows to the next one.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, test } from 'vitest';
import { buildProgram } from '../../../test/build_program.ts';
import {
  checkIndex,
  countRows,
  createSourceDatabaseWorld,
} from '../../app/storage/testing/source_database_world.ts';
import { LiveCatalogDb } from '../../live/catalog/live_catalog_db.ts';
import { channelsOf, replaceBy } from '../../live/catalog/testing/channels.ts';
import { SearchIndexRepository } from './search_index_repository.ts';
import { entriesOf } from './testing/entries.ts';

/**
 * In GLOB an underscore stands for itself, while LIKE would take it for any character.
 */
const STAGED = `WHERE source_id GLOB '__orvy_staging__*'`;

test('after a kill at any moment of a replace, all sources can be replaced and searched', async () => {
  const program = await buildProgram('src/catalog/search_index/testing/endless_replacing.ts');
  const world = await createSourceDatabaseWorld();
  let killsWhileStaging = 0;
  for (let kill = 0; kill < 10; kill++) {
    const job = spawn(process.execPath, [program, world.folder, String(kill * 100)], {
      stdio: ['ignore', 'ignore', 'pipe'],
    });
    // Waits for the first output, so that the delay below doesn't include the start of the
    // process.
    await once(job.stderr, 'data');
    // From 0 to 207 ms over the ten rounds, to hit different moments.
    setTimeout(() => job.kill('SIGKILL'), kill * 23);
    await once(job, 'close');

    const catalog = new LiveCatalogDb(world.access);
    const index = new SearchIndexRepository(world.access);
    expect(await catalog.countBySources(['s1'])).toBe(2000);
    expect((await index.countsForSource('s1')).total).toBe(2000);
    const staged = await countRows(await catalog.open(), `live_channels ${STAGED}`);
    if (staged > 0) killsWhileStaging++;

    for (const sourceId of ['s2', 's1']) {
      const word = `after${kill}`;
      await replaceBy(catalog, channelsOf(30, word, sourceId), sourceId);
      await index.stageAndReplace(sourceId, (write) => write(entriesOf(30, word, sourceId)));
    }
    await checkIndex(catalog, 'live_channels_fts');
    await checkIndex(index, 'search_index_fts_v2');
    const find = async (text: string): Promise<number[]> => {
      const sourceIds = ['s1', 's2'];
      const groupKeys = new Set(['All']);
      const channels = await catalog.search({ text, sourceIds, groupKeys, includeAdult: true });
      const titles = await index.searchTitles('movie', [text], sourceIds, { limit: 200 });
      return [channels.length, titles.length];
    };
    // 30 rows for each of the two sources.
    expect(await find(`after${kill}`)).toEqual([60, 60]);
    expect(await find('round')).toEqual([0, 0]);
    expect(await countRows(await catalog.open(), 'live_channels')).toBe(60);
    expect(await countRows(await index.open(), 'search_index_entries')).toBe(60);
    await Promise.all([catalog.close(), index.close()]);
  }
  // Without a single kill during staging the loop would prove nothing about leftovers.
  expect(killsWhileStaging).toBeGreaterThan(0);
  await world.end();
}, 120_000);
