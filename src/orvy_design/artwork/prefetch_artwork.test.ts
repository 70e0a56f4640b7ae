/*
 * Checks which addresses `prefetchArtwork` hands to the host and that a rejected request stays
 * without consequences. One temporary host serves all the cases, with its `prefetch` replaced in
 * each.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { prefetchArtwork } from './prefetch_artwork.ts';

let device: TemporaryHost;
beforeAll(async () => {
  device = await startTemporaryHost();
});
afterAll(() => device.end());

test.each([
  [undefined, []],
  ['', []],
  ['https://image.tmdb.org/t/p/original/a.jpg', []],
  ['http://www.themoviedb.org/t/p/w780/a.jpg', ['https://image.tmdb.org/t/p/w780/a.jpg']],
  ['http://panel.example/original/a.jpg', ['http://panel.example/original/a.jpg']],
])('of %s, %j is fetched ahead, and a failure is nobody’s business', async (url, expected) => {
  // The promise rejects in each case that gets this far. Without the catch in `prefetchArtwork`,
  // Vitest would report an unhandled rejection.
  const prefetch = vi.spyOn(device.host.images, 'prefetch').mockRejectedValue(new Error('Offline'));
  const overrides = [overrideValue(hostProvider, device.host)];
  prefetchArtwork(new ProviderContainer({ overrides }), url);
  expect(prefetch.mock.calls.map(([request]) => request.url)).toEqual(expected);
  // The host outlives the case, so the spy has to go before the next one counts its calls.
  prefetch.mockRestore();
});
