/*
 * Renders `NetworkArtwork` into a box of known size, with the providers of the image origin and of
 * late pictures replaced. `show` decides through one condition whether both of them have a
 * network, so the origin and the news of a late picture change together. It returns a function
 * that brings the network back. Loading and failing take their time in the browser, so the tests
 * poll for what they expect.
 */
import type { ReactNode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { CounterNotifier } from '../../platform/providers/counter_notifier.ts';
import {
  asyncProvider,
  notifierProvider,
  override,
  overrideFamily,
  ProviderContainer,
  type Ref,
} from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { imageOriginProvider } from './image_origin_provider.ts';
import { latePictureProvider } from './late_picture.ts';
import { NetworkArtwork } from './network_artwork.tsx';

const ORIGINAL = 'https://image.tmdb.org/t/p/original/a.jpg';
/** What follows is only a fragment of the picture's address. */
const WORKING = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>#';
/**
 * It holds no picture data, so the `img` reports an error without a request to a server.
 */
const BROKEN = 'data:image/png,#';

const { host, render } = testRoot();

// The longer side counts: at one physical pixel per logical one, 300 asks for w500, and a
// `sizeFactor` of 2 makes it 600 and so w780.
beforeEach(() => void Object.assign(host.style, { width: '300px', height: '169px' }));

/** Its network is there from the first moment on, or when the test says so. */
function show(artwork: ReactNode, isOnline = true): () => void {
  const network = notifierProvider(CounterNotifier);
  // While offline, both overrides watch the counter, so one increment runs them again: the origin
  // turns from `BROKEN` to `WORKING`, and the late picture from false to true.
  const hasNetwork = (ref: Ref) => isOnline || ref.watch(network) > 0;
  const container = new ProviderContainer({
    overrides: [
      override(
        imageOriginProvider,
        asyncProvider((ref) => (hasNetwork(ref) ? WORKING : BROKEN)),
      ),
      overrideFamily(latePictureProvider, () => asyncProvider(hasNetwork)),
    ],
  });
  render(<ProviderScope container={container}>{artwork}</ProviderScope>);
  return () => container.read(network.notifier).increment();
}

const image = () => host.querySelector('img');

test.each([
  ['its box', {}, 'w500'],
  ['a box at twice the size', { sizeFactor: 2 }, 'w780'],
  ['a width of its own', { targetWidth: 1000 }, 'w1280'],
])('a picture is asked for in a size for %s', async (_what, props, size) => {
  show(<NetworkArtwork url={ORIGINAL} {...props} />);
  await expect.poll(image).not.toBeNull();
  // The address that was asked for travels in the query behind the `#`, where the browser does not
  // take it for picture data.
  const asked = new URLSearchParams(image()!.src.split('?')[1]).get('url');
  expect(asked).toBe(ORIGINAL.replace('original', size));
});

test('the placeholder gives way to the picture', async () => {
  show(<NetworkArtwork url="a" placeholder="loading" fadeInMs={20} />);
  // Opacity gets to 1 only at the end of the fade, so this waits for more than the load event.
  await expect.poll(() => image() && getComputedStyle(image()!).opacity).toBe('1');
  expect(host.textContent).toBe('');
});

test('a picture that fails leaves what stands in for it, and another address gets its chance', async () => {
  const artwork = (url: string) => <NetworkArtwork url={url} errorView="no picture" />;
  show(artwork('a'), false);
  await expect.poll(() => host.textContent).toBe('no picture');
  expect(image()).toBeNull();
  // The other address gives the inner picture a new key, so the failed state of the first one is
  // not carried over.
  show(artwork('b'));
  await expect.poll(() => image()?.dataset['shown']).toBe('true');
});

test('a picture that comes late takes the place of what stood in for it', async () => {
  const goOnline = show(<NetworkArtwork url="a" placeholder="loading" errorView="none" />, false);
  // The failure has to be on screen before the network returns, or the picture could load at the
  // first attempt and prove nothing about late ones.
  await expect.poll(() => host.textContent).toBe('none');
  goOnline();
  await expect.poll(() => image()?.dataset['shown']).toBe('true');
  expect(host.textContent).toBe('');
});
