import { createHost } from '../../../../host/create_host.ts';
import { indexPlaylist } from './index_playlist.ts';

/** Indexes one source without end, says which run has written rows, and waits to be killed. */
const [dataFolder = '', m3uUrl = ''] = process.argv.slice(2);
const host = await createHost({ dataFolder });
for (let run = 1; ; run++) {
  await indexPlaylist(host, 's1', m3uUrl, () => process.stderr.write(`run ${run}\n`));
}
