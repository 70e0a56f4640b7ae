/*
 * Builds just the host into a folder of its own and links the page from `dist/page`, which must
 * have been built before.
 */
import { mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { createBuilder } from 'vite';
import { updateKeys } from './world/backend/updates.ts';

/** The app as it was last built, but hearing of updates from the stand-in backend. */
export async function buildHearingHost(): Promise<{ program: string; remove: () => void }> {
  const folder = mkdtempSync(join(resolve('node_modules'), '.orvy_hearing_'));
  // The link type matters only on Windows, where a junction needs no special rights.
  symlinkSync(resolve('dist/page'), join(folder, 'page'), 'junction');
  // A copy, because the next step changes `process.env` itself.
  const before = { ...process.env };
  Object.assign(process.env, {
    ORVY_HOST_BUILD: join(folder, 'host'),
    ORVY_OTA_PUBLIC_KEYS: updateKeys,
  });
  const builder = await createBuilder({ logLevel: 'warn' });
  await builder.build(builder.environments.host!);
  process.env = before;
  return {
    program: join(folder, 'host/main.js'),
    // Deletes the link to the page, not the page behind it.
    remove: () => rmSync(folder, { recursive: true, force: true }),
  };
}
