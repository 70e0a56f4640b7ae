import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createHost } from '../host/create_host.ts';
import { indexPlaylist } from '../src/indexing/reading/testing/index_playlist.ts';
import { buildProgram } from '../test/build_program.ts';
import type { Measurement } from '../tools/measurement.ts';

const ENTRY_COUNT = 200_000;

/** How much a device writes when a large source is read again of which nothing has changed. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  // A process of its own, or what it sends would count as written.
  const provider = fork(await buildProgram('bench/playlist_provider.ts'));
  const host = await createHost({ dataFolder: folder });
  try {
    const [port] = (await once(provider, 'message')) as [number];
    const read = () => indexPlaylist(host, 's1', `http://127.0.0.1:${port}/${ENTRY_COUNT}`);
    await read();
    const before = writtenBytes();
    const size = sizeOf(join(folder, 'support'));
    if (before < size) throw new Error('This system does not tell what a process writes.');
    await read();
    return [
      {
        name: 'Written when 200,000 entries are read again unchanged, of their databases',
        value: (100 * (writtenBytes() - before)) / size,
        unit: '%',
        atMost: 50,
      },
    ];
  } finally {
    await host.close();
    provider.kill();
    rmSync(folder, { recursive: true });
  }
}

/** By this process, wherever it was to go: a folder in memory counts, too. Only Linux tells it. */
function writtenBytes(): number {
  const [, bytes = '0'] = /^wchar: (\d+)$/m.exec(readFileSync('/proc/self/io', 'utf8')) ?? [];
  return Number(bytes);
}

function sizeOf(folder: string): number {
  const files = readdirSync(folder).filter((name) => name.endsWith('.db'));
  return files.reduce((total, name) => total + statSync(join(folder, name)).size, 0);
}
