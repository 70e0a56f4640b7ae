import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Readable } from 'node:stream';
import { parentPort } from 'node:worker_threads';
import { playlistEntry } from './playlist_entry.ts';

const ENTRIES_AT_ONCE = 1000;

// A thread or process of its own, which makes up as many entries as the address says and tells its port.
const server = createServer((request, response) => {
  Readable.from(playlistOf(Number(request.url?.slice(1)))).pipe(response);
});
server.listen(0, '127.0.0.1', () => {
  const { port } = server.address() as AddressInfo;
  parentPort?.postMessage(port);
  process.send?.(port);
});

function* playlistOf(count: number): Generator<string> {
  yield '#EXTM3U\n';
  for (let start = 0; start < count; start += ENTRIES_AT_ONCE) {
    const length = Math.min(ENTRIES_AT_ONCE, count - start);
    yield Array.from({ length }, (_, index) => playlistEntry(start + index)).join('');
  }
}
