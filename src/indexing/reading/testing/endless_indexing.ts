import { createHost } from '../../../../host/create_host.ts';
import { indexPlaylist } from './index_playlist.ts';

/** Indexes one source without end, and waits to be killed. */
const [dataFolder = '', m3uUrl = ''] = process.argv.slice(2);
const host = await createHost({ dataFolder });
for (;;) {
  await indexPlaylist(host, 's1', m3uUrl);
  process.stderr.write('.');
}
