/*
 * Runs the secrets against real temporary folders, with the key kept in a file, in a fake key
 * ring, or in a ring that refuses. Most tests change something through one instance and then
 * create a second on the same folder, which stands for the next start and shows what really
 * reached the disk. The folder is new for each test, and stubbed environment variables are put
 * back afterwards.
 */
import { readdir, readFile, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeSmallDisk } from '../../test/small_disk.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import type { KeyPlace } from './key_place.ts';
import { createSecrets } from './secrets.ts';

let folder: string;

beforeEach(async () => {
  folder = await temporaryFolder();
});

afterEach(() => void vi.unstubAllEnvs());

/** A key ring of the system, which a test can take away. */
function keyRing(): KeyPlace & { keys: Map<string, Buffer>; works: boolean } {
  // The methods look at `ring.works` at each call, so a test can switch the ring off and on while
  // instances hold it.
  const ring = {
    keys: new Map<string, Buffer>(),
    works: true,
    async read(id: string) {
      if (!ring.works) throw new Error('locked');
      return ring.keys.get(id);
    },
    async keep(id: string, key: Buffer) {
      if (!ring.works) throw new Error('locked');
      ring.keys.set(id, key);
    },
  };
  return ring;
}

/**
 * Refuses to keep as well as to read, which makes createLock fall back to the key file.
 */
const noKeyRing: KeyPlace = {
  read: () => Promise.reject(new Error('none')),
  keep: () => Promise.reject(new Error('none')),
};

test('without a key ring the next start finds the secrets, and no other user reads them', async () => {
  // No system answers there, so that this goes the way of a machine without a key ring.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  const secrets = await createSecrets(folder);
  // Both start without waiting for each other. Were they not queued, each would build on the same
  // empty values, and the later write would drop the other's name.
  await Promise.all([secrets.change({ token: 'hunter2' }), secrets.change({ other: 'é' })]);
  await secrets.change({ gone: 'soon', first: 'one' });
  // Null deletes a name; deleting `never`, which was never stored, must do no harm.
  await secrets.change({ gone: null, never: null, first: null });

  const next = await createSecrets(folder);
  expect(await next.readAll()).toEqual({ token: 'hunter2', other: 'é' });
  expect(await next.read('token')).toBe('hunter2');
  expect(await next.read('gone')).toBeUndefined();

  expect(await readdir(folder)).toEqual(['secrets.json', 'secrets.json.reserve', 'secrets.key']);
  for (const name of await readdir(folder)) {
    // The mask 0o077 picks the rights of group and others: 0o600 & 0o077 is 0, while 0o644 would
    // leave 0o044.
    expect((await stat(join(folder, name))).mode & 0o077).toBe(0);
    expect(await readFile(join(folder, name), 'latin1')).not.toContain('hunter2');
  }
});

test('with a key ring the key never lies in the folder, and each folder has its own', async () => {
  const ring = keyRing();
  const secrets = await createSecrets(folder, ring);
  await secrets.change({ token: 'one' });
  const other = await temporaryFolder();
  await (await createSecrets(other, ring)).change({ token: 'two' });

  // Each folder made its own key id, so the second key did not overwrite the first in the shared
  // ring.
  expect(ring.keys.size).toBe(2);
  expect((await readdir(other)).join()).not.toContain('key');
  expect(await (await createSecrets(folder, ring)).readAll()).toEqual({ token: 'one' });
});

test('a key ring that fails later loses nothing and is not replaced', async () => {
  const ring = keyRing();
  await (await createSecrets(folder, ring)).change({ token: 'kept' });

  ring.works = false;
  const secrets = await createSecrets(folder, ring);
  // createSecrets itself succeeds with a locked ring; the failure shows only once something is
  // read or changed.
  await expect(secrets.readAll()).rejects.toMatchObject({ code: 'SECRETS_UNAVAILABLE' });
  await expect(secrets.change({ token: 'x' })).rejects.toMatchObject({
    code: 'SECRETS_UNAVAILABLE',
  });

  ring.works = true;
  // A new instance is needed here, because the old one repeats its failure until its pause is
  // over.
  expect(await (await createSecrets(folder, ring)).readAll()).toEqual({ token: 'kept' });
});

test('a key ring that comes later does not hide what the file holds', async () => {
  await (await createSecrets(folder, noKeyRing)).change({ token: 'kept' });
  const ring = keyRing();
  // The file already names the place of its key, so the change below seals with that key and the
  // new ring stays unused. Opening with `noKeyRing` afterwards proves it.
  const secrets = await createSecrets(folder, ring);
  await secrets.change({ new: 'value' });
  expect(await (await createSecrets(folder, noKeyRing)).readAll()).toEqual({
    token: 'kept',
    new: 'value',
  });
});

test.each([
  ['secrets.json', '{'],
  ['secrets.key', 'another key'],
])('secrets that cannot be opened are kept aside: damaged %s', async (name, content) => {
  const message = vi.spyOn(console, 'error').mockReturnValue();
  await (await createSecrets(folder, noKeyRing)).change({ token: 'lost' });
  // A lone brace is no valid JSON; "another key" has 11 bytes where the cipher needs 32. Both must
  // end in the same way, as damaged.
  await writeFile(join(folder, name), content);

  const secrets = await createSecrets(folder, noKeyRing);
  expect(await secrets.readAll()).toEqual({});
  await secrets.change({ token: 'new' });

  expect(await (await createSecrets(folder, noKeyRing)).readAll()).toEqual({ token: 'new' });
  const kept = (await readdir(folder)).filter((file) => file.includes('damaged'));
  expect(kept).toHaveLength(1);
  expect(message).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(kept[0] ?? ''));
  message.mockRestore();
});

test('a full disk has room for new secrets, again and again', async (context) => {
  const disk = makeSmallDisk(folder, context);
  const secrets = await createSecrets(folder, noKeyRing);
  await secrets.change({ token: 'old' });
  await disk.fill();
  // The second round shows that the first did not use up the reserve for good. The longest token
  // has 5 × 1000 characters, far below the reserved 64 KiB even when sealed.
  for (const token of ['new', 'newer']) await secrets.change({ token: token.repeat(1000) });
  const next = await createSecrets(folder, noKeyRing);
  expect(await next.read('token')).toBe('newer'.repeat(1000));
});
