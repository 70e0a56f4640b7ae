import { mkdtempSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { createBuilder } from 'vite';

/** Journeys drive the whole app as it is built for people; each run has its own. */
export default async function buildApp(): Promise<() => void> {
  const folder = mkdtempSync(join(resolve('node_modules'), '.orvy_app_'));
  process.env.ORVY_APP_BUILD = folder;
  const builder = await createBuilder({
    logLevel: 'warn',
    environments: {
      client: { build: { outDir: join(folder, 'page') } },
      host: { build: { outDir: join(folder, 'host') } },
    },
  });
  await builder.buildApp();
  return () => rmSync(folder, { recursive: true, force: true });
}
