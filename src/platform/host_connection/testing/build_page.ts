/*
 * Bundles the page script with Vite into a new temporary folder and writes an index.html beside it
 * that loads the bundle.
 */
import { mkdtemp, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';

/** A page that only connects to its host, as `connection`; the answer is its folder. */
export async function buildPage(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy-page-'));
  await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      outDir: join(folder, 'assets'),
      emptyOutDir: true,
      copyPublicDir: false,
      lib: {
        entry: 'src/platform/host_connection/testing/page.ts',
        formats: ['es'],
        // Fixed, because the script address in the HTML below has to match it.
        fileName: () => 'page.js',
      },
    },
  });
  const page = '<!doctype html><script type="module" src="/assets/page.js"></script>';
  await writeFile(join(folder, 'index.html'), page);
  return folder;
}
