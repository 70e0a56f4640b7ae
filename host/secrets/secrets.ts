/*
 * Keeps named secrets in memory and as one sealed file, which is written anew at each real change.
 * The file is opened once, and every read and change shares that promise; a change replaces it
 * after its write. Changes run one after another through `lastChange`, while reads don't wait for
 * them. The key is created at the first write, and its place is stored with the sealed text, so
 * later starts look for it there and nowhere else.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { isDeepStrictEqual } from 'node:util';
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostSecrets } from '../../src/platform/host/secrets.ts';
import type { Running } from '../service.ts';
import { keyFile } from './key_file.ts';
import type { KeyPlace } from './key_place.ts';
import { KEY_BYTES, openText, sealText } from './sealed_text.ts';
import { keepSecretFileAside, readSecretFile, writeSecretFile } from './secret_file.ts';
import type { SealedSecrets } from './secret_file.ts';
import { systemKeyRing } from './system_key_ring.ts';

/** A key ring that failed or hung is not asked again for so long. */
const PAUSE_MS = 4000;

interface Lock extends Pick<SealedSecrets, 'keyIn' | 'keyId'> {
  readonly key: Buffer;
}

/**
 * Without a `lock` no key is in use yet, and the next change that alters something creates one.
 */
interface OpenSecrets {
  readonly lock?: Lock;
  readonly values: ReadonlyMap<string, string>;
  /** Others were there, and are lost. */
  readonly isDamaged?: boolean;
}

/** One encrypted file; its key lies in the system's key ring, or beside it where there is none. */
export async function createSecrets(
  folder: string,
  keyRing: KeyPlace = systemKeyRing,
): Promise<Running<HostSecrets>> {
  const path = join(folder, 'secrets.json');
  const places = { keyRing, file: keyFile(join(folder, 'secrets.key')) };
  let secrets: Promise<OpenSecrets> | undefined;
  let lastChange: Promise<unknown> = Promise.resolve();
  let isDamageTold = false;

  function open(): Promise<OpenSecrets> {
    if (!secrets) {
      secrets = openSecrets(path, places);
      // A failure is shared too, until the pause is over; then the next call opens afresh. unref()
      // lets the process end while this timer still waits.
      secrets.catch(() => setTimeout(() => (secrets = undefined), PAUSE_MS).unref());
    }
    return secrets;
  }

  const change: HostSecrets['change'] = async (changes, expected = {}) => {
    const before = await open();
    const isExpected = ([name, value]: [string, string]) => before.values.get(name) === value;
    // One mismatch refuses the whole change before anything is written. A name that isn't stored
    // reads as undefined and so matches no string.
    if (!Object.entries(expected).every(isExpected)) return false;
    const values = new Map(before.values);
    for (const [name, value] of Object.entries(changes)) {
      if (value === null) values.delete(name);
      else values.set(name, value);
    }
    // Deleting an unknown name or storing the same value ends here, without a write and without
    // creating a key.
    if (isDeepStrictEqual(values, before.values)) return true;

    const lock = before.lock ?? (await createLock(places));
    const { key, ...place } = lock;
    const sealed = sealText(JSON.stringify([...values]), key);
    await writeSecretFile(path, { ...place, sealed });
    // Set only after the write, so a failed one leaves the old values in use. Spreading `before`
    // keeps `isDamaged` for a takeDamage() that comes later.
    secrets = Promise.resolve({ ...before, lock, values });
    return true;
  };

  // The key ring takes its time; the app asks for its first secrets a moment later.
  open().catch(() => undefined);

  return {
    readAll: async () => Object.fromEntries((await open()).values),
    read: async (name) => (await open()).values.get(name),
    change(...changes) {
      // Each change must see the result of the one before, or it would write back values that lack
      // it.
      const done = lastChange.then(() => change(...changes));
      // The caller gets the failure through `done`; the queue swallows it, so later changes still
      // run.
      lastChange = done.catch(() => undefined);
      return done;
    },
    async takeDamage() {
      const { isDamaged = false } = await open();
      const isNews = isDamaged && !isDamageTold;
      // True is returned once per instance: the second call finds the damage already told.
      isDamageTold = isDamaged;
      return isNews;
    },
    async close() {
      await lastChange;
    },
  };
}

type KeyPlaces = Readonly<Record<SealedSecrets['keyIn'], KeyPlace>>;

async function openSecrets(path: string, places: KeyPlaces): Promise<OpenSecrets> {
  const file = await readSecretFile(path);
  if (!file) return { values: new Map() };
  if (file !== 'damaged') {
    const { keyIn, keyId, sealed } = file;
    // A place that can't answer throws here, before the file is moved aside, so a locked key ring
    // costs no secrets. A key that is missing gives undefined and counts as damage.
    const key = await readKey(places[keyIn], keyId);
    const values = key && readValues(sealed, key);
    if (values) return { lock: { keyIn, keyId, key }, values };
  }
  await keepSecretFileAside(path);
  return { values: new Map(), isDamaged: true };
}

async function readKey(place: KeyPlace, id: string): Promise<Buffer | undefined> {
  try {
    return await place.read(id);
  } catch (cause) {
    throw new HostError('SECRETS_UNAVAILABLE', 'The key ring of the system does not answer', {
      cause,
    });
  }
}

function readValues(sealed: string, key: Buffer): Map<string, string> | undefined {
  try {
    // Nobody without the key can have written it, so its form is ours.
    return new Map(JSON.parse(openText(sealed, key)) as [string, string][]);
  } catch {
    return undefined; // the key of other secrets, or a damaged text
  }
}

async function createLock(places: KeyPlaces): Promise<Lock> {
  const key = randomBytes(KEY_BYTES);
  const keyId = randomUUID();
  // Any failure of the key ring leads to the file, with the same key. If that fails as well, the
  // change is rejected before the secrets file is touched.
  try {
    await places.keyRing.keep(keyId, key);
    return { keyIn: 'keyRing', keyId, key };
  } catch {
    await places.file.keep(keyId, key);
    return { keyIn: 'file', keyId, key };
  }
}
