/*
 * Runs whole installations against a backend and an opener that stand in for the real ones.
 * `install` fetches the signed answer, lets a test alter it and passes it to the updates under
 * test. The tests then look at what the opener was given and which files are left in the folder.
 * Backend, folder and opener are new for each test.
 */
import { existsSync } from 'node:fs';
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { standInOpener } from '../../test/stand_in_opener.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../test/world/backend/backend.ts';
import {
  type Manifest,
  NEXT,
  type SignedAnswer,
  updateKeys,
} from '../../test/world/backend/updates.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import { createHttp } from '../http/http.ts';
import { createUpdates } from './updates.ts';

let backend: BackendPartner;
let folder: string;
let opener: Awaited<ReturnType<typeof standInOpener>>;

beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  backend.updates.offer = NEXT;
  // This subfolder doesn't exist yet, so the installation has to create it.
  folder = join(await temporaryFolder(), 'updates');
  opener = await standInOpener();
});

afterEach(async () => {
  vi.unstubAllEnvs();
  await backend.server.close();
});

/**
 * `change` alters the answer after the backend has given it, while `backend.updates.offer` has to
 * be set before. Returns the reported fractions in their order.
 */
async function install(change?: (answer: SignedAnswer) => SignedAnswer): Promise<number[]> {
  const response = await fetch(`${backend.url}/v1/updates/check`);
  const answer = (await response.json()) as SignedAnswer;
  const { key_id: keyId, payload, signature } = change?.(answer) ?? answer;
  // Each call makes its own updates, so two installations in one test share only the folder.
  const updates = createUpdates(folder, await createHttp(), updateKeys);
  const told: number[] = [];
  await updates.install({ keyId, payload, signature }, (fraction) => told.push(fraction));
  return told;
}

/** All files in the folder of the packages. */
async function kept(): Promise<string[]> {
  // A manifest that is refused before the download leaves the folder uncreated, which counts as
  // nothing kept.
  if (!existsSync(folder)) return [];
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  return entries.filter((entry) => entry.isFile()).map(({ name }) => name);
}

test('a signed package of a newer build is fetched whole and handed to the system', async () => {
  const told = await install();
  expect(told.at(-1)).toBe(1);
  // `toSorted` copies, so this compares the reported order with the rising one.
  expect(told).toEqual(told.toSorted((a, b) => a - b));
  const [path = ''] = await opener.opened();
  expect(path).toMatch(/orvy-2\.0\.0\.deb$/);
  expect(await readFile(path, 'utf8')).toMatch(/^A new Orvy\. /);
  // The next one takes its place.
  await install();
  // Each package gets a subfolder of its own, so a leftover from the first installation would show
  // up here as a second entry of the same name.
  expect(await kept()).toEqual(['orvy-2.0.0.deb']);
});

// The second column changes what the backend offers, the third what becomes of its answer on the
// way.
test.each<[string, Partial<Manifest>, ((answer: SignedAnswer) => SignedAnswer)?]>([
  ['a changed payload', {}, (answer) => ({ ...answer, payload: `${answer.payload} ` })],
  ['an unknown key', {}, (answer) => ({ ...answer, key_id: 'other' })],
  ['no signature', {}, (answer) => ({ ...answer, signature: '' })],
  ['the build that runs', { build: 1 }],
  ['another checksum', { sha256: '0'.repeat(64) }],
  ['a shorter package', { size: 1000 }],
  ['a longer package', { size: 10_000_000 }],
  ['a page that is missing', { url: 'http://127.0.0.1:9/' }],
])('%s: nothing is opened or kept', async (_, offer, change) => {
  backend.updates.offer = { ...NEXT, ...offer };
  // Any error will do, since the rows fail at different steps: at the signature, at the build or
  // during the download.
  await expect(install(change)).rejects.toThrow();
  expect(await opener.opened()).toEqual([]);
  expect(await kept()).toEqual([]);
});

test('one wrong byte: nothing is opened or kept', async () => {
  backend.updates.damagePackage();
  // The code tells a refusal from a connection that merely failed.
  await expect(install()).rejects.toMatchObject({ code: 'UPDATE_REFUSED' });
  expect(await opener.opened()).toEqual([]);
  expect(await kept()).toEqual([]);
});

test('a system without a program for the package says so', async () => {
  // Only opening fails here, after a complete download, so this covers the removal of a package
  // that was itself in order.
  vi.stubEnv('PATH', '');
  await expect(install()).rejects.toMatchObject({ code: 'NOT_SUPPORTED' });
  expect(await kept()).toEqual([]);
});
