import { basename, join, resolve } from 'node:path';
import { build } from 'vite';

/** Builds a program that only a test runs, as a process or thread of its own, and names its file. */
export async function buildProgram(entry: string): Promise<string> {
  const name = basename(entry, '.ts');
  const outDir = join(process.env.ORVY_HOST_BUILD ?? '', 'test', name);
  await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      ssr: resolve(entry),
      outDir,
      target: 'node20',
      copyPublicDir: false,
      rolldownOptions: { output: { entryFileNames: '[name].js' } },
    },
  });
  return join(outDir, `${name}.js`);
}
