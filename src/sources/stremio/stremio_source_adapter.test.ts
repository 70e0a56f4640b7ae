/*
 * Validates addons through the adapter that the providers hand out, against a local server whose
 * answers each test can replace. The cases cover a working addon, manifests with too little in
 * them, error statuses, and addresses where no usable answer comes back.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { sourceAdaptersProvider } from '../adapters/source_adapters.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { type AddonsWorld, createAddonsWorld } from './testing/addons_world.ts';

let world: AddonsWorld;

beforeEach(async () => {
  world = await createAddonsWorld();
});
afterEach(() => world.end());

/**
 * Looks the adapter up by its kind, so its registration is tested along with it.
 */
async function validate(baseUrl: string, timeoutMs = 3_000): Promise<SourceValidationResult> {
  const adapter = world.providers.read(sourceAdaptersProvider).get('stremio')!;
  return adapter.validate({ baseUrl }, { userAgent: 'Evening/1', timeoutMs });
}

test('an addon that works tells its name', async () => {
  const result = await validate(world.addons.url);
  expect(result).toEqual({
    ok: true,
    message: 'Evening Films',
    hasVod: true,
    latencyMs: expect.any(Number) as number,
  });
});

/**
 * What the manifests below share; each row adds resources or takes something away.
 */
const sound = { id: 'a', name: 'A', version: '1' };

// A listed catalogue is enough to be usable, even without "stream". Its type "movie" doesn't set
// `hasVod`, which goes by `types` alone.
test.each<[object, Partial<SourceValidationResult>]>([
  [
    { ...sound, resources: ['stream'], types: ['tv'] },
    { ok: true, hasVod: false },
  ],
  [
    { ...sound, resources: ['meta'], catalogs: [{ type: 'movie', id: 'a' }] },
    { ok: true, hasVod: false },
  ],
  [
    { ...sound, resources: ['meta'] },
    { ok: false, errorCode: 'NO_USABLE_RESOURCE' },
  ],
  [
    { ...sound, version: undefined, resources: ['stream'] },
    { ok: false, errorCode: 'INVALID_RESPONSE' },
  ],
])('an addon that says %o gives %o', async (manifest, expected) => {
  // `JSON.stringify` leaves out members that are undefined, so the last row sends a manifest
  // without a version.
  world.addons.server.disturb(/./, { answer: { body: JSON.stringify(manifest) } });
  expect(await validate(world.addons.url)).toMatchObject(expected);
});

test.each([
  [{ status: 403 }, 'LINK_REJECTED'],
  [{ status: 404 }, 'NOT_FOUND'],
  [{ status: 429 }, 'SERVER_ERROR'],
  [{ status: 502 }, 'SERVER_ERROR'],
  [{ body: '[]' }, 'INVALID_RESPONSE'],
])('an addon that answers %j was reached', async (answer, errorCode) => {
  world.addons.server.disturb(/./, { answer });
  expect(await validate(world.addons.url)).toMatchObject({ ok: false, errorCode });
});

test('people hear why an address is no addon', async () => {
  const { server, url, pageUrl } = world.addons;
  // `toEqual` also makes sure that a failure carries no latency and no `hasVod`.
  expect(await validate(' ')).toEqual({
    ok: false,
    message: 'Invalid source configuration.',
    errorCode: 'INVALID_SOURCE',
  });
  expect(await validate(pageUrl)).toMatchObject({ ok: false, errorCode: 'INVALID_RESPONSE' });
  expect(await validate('http://127.0.0.1:1')).toMatchObject({ errorCode: 'NETWORK_ERROR' });
  // At 100 bytes a second about 30 bytes arrive within the 300 ms, too few for a manifest.
  server.disturb(/./, { bytesPerSecond: 100 });
  expect(await validate(url, 300)).toMatchObject({ ok: false, errorCode: 'TIMEOUT' });
});
