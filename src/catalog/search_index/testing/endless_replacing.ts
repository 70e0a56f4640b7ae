/*
 * Replaces the entries and channels of one source round after round, in the folder and from the
 * round given as arguments, until the process is killed.
 */
import { createThreadDatabases } from '../../../../host/databases/databases.ts';
import { createFiles } from '../../../../host/files/files.ts';
import { LiveCatalogDb } from '../../../live/catalog/live_catalog_db.ts';
import { channelsOf } from '../../../live/catalog/testing/channels.ts';
import { SearchIndexRepository } from '../search_index_repository.ts';
import { entriesOf } from './entries.ts';

const BATCH_COUNT = 4;

/** Replaces one source in both databases without end, as a job does, and waits to be killed. */
const [folder = '', first = '0'] = process.argv.slice(2);
const files = await createFiles({ support: folder, temporary: folder });
const host = { databases: createThreadDatabases(), files };
const access = { host, supportPath: async () => folder };
const index = new SearchIndexRepository(access);
const catalog = new LiveCatalogDb(access);

for (let round = Number(first); ; round++) {
  // The catalog is replaced inside the writer of the index, so a kill may come while both
  // replacements are under way.
  await index.stageAndReplace('s1', (writeEntries) =>
    catalog.replaceSourceChannels(async (writeChannels) => {
      for (let batch = 0; batch < BATCH_COUNT; batch++) {
        await writeEntries(entriesOf(500, `round${round} batch${batch}`));
        await writeChannels(channelsOf(500, `round${round} batch${batch}`));
      }
    }, 's1'),
  );
  // Written only once both replacements are through, so the last number read names a finished
  // round.
  process.stderr.write(`${round}\n`);
}
