/*
 * Takes a signed manifest through to a package opened by the system. The order matters: the
 * signature is checked before the payload is parsed, and the folder is touched only once the build
 * has proved newer. A later installation aborts the one before it through the shared `latest`, and
 * each works in a subfolder of its own.
 */
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { join } from 'node:path';
import packageJson from '../../package.json' with { type: 'json' };
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { HostUpdates, SignedManifest } from '../../src/platform/host/updates.ts';
import { openWithSystem } from '../device/open_with_system.ts';
import { downloadPackage } from './download_package.ts';
import { fileNameOf, readUpdatePackage, type UpdatePackage } from './update_package.ts';
import { isSigned, readUpdateKeys } from './update_signature.ts';

/**
 * A module can only extend the global types from within such a block. The key setting is optional,
 * and without it there are no keys.
 */
declare global {
  interface ImportMetaEnv {
    readonly ORVY_OTA_PUBLIC_KEYS?: string;
  }
  interface ImportMeta {
    readonly env: ImportMetaEnv;
  }
}

/**
 * Should this not be a number, it becomes NaN; no build is greater than that, so every offer is
 * refused.
 */
const OWN_BUILD = Number(packageJson.config.buildNumber);

/** Packages lie in the folder until the next one comes: the system may read them for long. */
export function createUpdates(
  folder: string,
  http: HostHttp,
  keySetting = import.meta.env.ORVY_OTA_PUBLIC_KEYS ?? '',
): HostUpdates {
  const keys = readUpdateKeys(keySetting);
  let latest = new AbortController();

  function readSigned(manifest: SignedManifest): UpdatePackage {
    if (!isSigned(manifest, keys)) {
      throw new HostError('UPDATE_REFUSED', 'The update is not signed by a key of this build.');
    }
    const offered = readUpdatePackage(manifest.payload);
    // An equal build is refused as well, and so is an older one, even though its signature is
    // still valid.
    if (offered.build > OWN_BUILD) return offered;
    throw new HostError('UPDATE_REFUSED', 'The offered build is not newer than this one.');
  }

  return {
    hasKeys: async () => keys.size > 0,
    isSigned: async (manifest) => isSigned(manifest, keys),
    async install(manifest, onReceived) {
      const offered = readSigned(manifest);
      // A page that was loaded anew asks again.
      latest.abort();
      latest = new AbortController();
      // Taken out at once, because `latest` may already belong to a later call when the steps
      // below have been awaited.
      const { signal } = latest;
      // The packages of earlier installations go here, not after they were opened.
      await rm(folder, { recursive: true, force: true });
      await mkdir(folder, { mode: 0o700 });
      // The name is unique, so an aborted installation that cleans up below removes its own
      // package and not that of its successor.
      const place = await mkdtemp(join(folder, 'package-'));
      const path = join(place, fileNameOf(offered));
      try {
        await downloadPackage(http, offered, path, { signal, onReceived });
        await openWithSystem(path);
      } catch (error) {
        // Covers a failed download as well as a system that can't open the package. After a
        // success the package stays.
        await rm(place, { recursive: true, force: true });
        throw error;
      }
    },
  };
}
