/*
 * Puts spies that reject with `DISK_FULL` over writing calls of a host and leaves its reads alone;
 * the function it returns takes them off again.
 */
import { vi } from 'vitest';
import { HostError } from '../../platform/host/errors.ts';
import type { Host } from '../../platform/host/host.ts';

/** From now on nothing can be written, until the answer makes room. */
export function fillDisk({ preferences, secrets, databases, files }: Host): () => void {
  // Rejects instead of throwing, so callers meet the error where they await the write, and with a
  // new error each time.
  const full = () => Promise.reject(new HostError('DISK_FULL', 'The disk is full'));
  const writes = [
    vi.spyOn(preferences, 'write').mockImplementation(full),
    vi.spyOn(preferences, 'remove').mockImplementation(full),
    vi.spyOn(secrets, 'change').mockImplementation(full),
    vi.spyOn(databases, 'execute').mockImplementation(full),
    vi.spyOn(databases, 'executeMany').mockImplementation(full),
    vi.spyOn(databases, 'batch').mockImplementation(full),
    vi.spyOn(databases, 'begin').mockImplementation(full),
    vi.spyOn(files, 'write').mockImplementation(full),
  ];
  return () => {
    for (const write of writes) write.mockRestore();
  };
}
