import { mkdtempSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { createBuilder } from 'vite';

/** Worker threads and the media engine start from built files, in tests too; each run has its own. */
export default async function buildHost(): Promise<() => void> {
  const folder = mkdtempSync(join(resolve('node_modules'), '.orvy_host_'));
  process.env.ORVY_HOST_BUILD = folder;
  const builder = await createBuilder({ logLevel: 'warn' });
  await builder.build(builder.environments.host!);
  return () => rmSync(folder, { recursive: true, force: true });
}
