/*
 * Writes a package to a new file while it counts and hashes the bytes, then compares both results
 * with the manifest. When it throws, a partial file may remain at the path; the caller has to
 * remove it.
 */
import { createHash } from 'node:crypto';
import { open } from 'node:fs/promises';
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { UpdatePackage } from './update_package.ts';

const LIMITS = { connectMs: 10_000, headMs: 30_000, chunkMs: 30_000 };

interface DownloadOptions {
  readonly signal: AbortSignal;
  /** Hears each whole percent. */
  readonly onReceived: (fraction: number) => void;
}

/** Fails unless what arrived is exactly what the manifest promised. */
export async function downloadPackage(
  http: HostHttp,
  { url, size, sha256 }: UpdatePackage,
  path: string,
  { signal, onReceived }: DownloadOptions,
): Promise<void> {
  const { status, body } = await http.send({ url, limits: LIMITS }, signal);
  if (status !== 200) {
    await body.cancel();
    throw new HostError('UPDATE_REFUSED', `The server of the update answered ${status}.`);
  }
  const hash = createHash('sha256');
  // 'wx' fails if the path already exists, so nothing is overwritten; only the owner may read or
  // write the file.
  const file = await open(path, 'wx', 0o600);
  let received = 0;
  let percent = 0;
  try {
    // Leaving the loop early closes the connection.
    for await (const chunk of body) {
      received += chunk.length;
      // Stops before the surplus is written, so the file never outgrows the promised size. The
      // count stays too high, which makes the check below fail.
      if (received > size) break;
      hash.update(chunk);
      await file.writeFile(chunk);
      // With a size of 1000, 255 received bytes give 25 and report 0.25; at 259 it is still 25 and
      // nothing is told.
      const reached = Math.floor((100 * received) / size);
      if (reached > percent) onReceived(reached / 100);
      percent = reached;
    }
  } finally {
    await file.close();
  }
  // A body that ended too early is caught here too, by its size.
  if (received !== size || hash.digest('hex') !== sha256) {
    throw new HostError('UPDATE_REFUSED', 'The package is not the one that was promised.');
  }
}
