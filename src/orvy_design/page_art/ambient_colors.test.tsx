/*
 * Checks that AmbientColors tries a picture again once it is reported as available late. The
 * image's src setter is replaced so that the first load fails and the second works, and a counter
 * stands behind the late picture's provider to decide when it is there.
 */
import { expect, test, vi } from 'vitest';
import { CounterNotifier } from '../../platform/providers/counter_notifier.ts';
import {
  asyncProvider,
  notifierProvider,
  override,
  overrideFamily,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { imageOriginProvider } from '../artwork/image_origin_provider.ts';
import { latePictureProvider } from '../artwork/late_picture.ts';
import { AmbientColors } from './ambient_colors.tsx';

const WORKING = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';

const { host, render } = testRoot();

test('the colours of a picture that comes late come with it', async () => {
  // Used up in order: the first holds no image data and fails to load, the second can be drawn.
  const addresses = ['data:image/png,', WORKING];
  const load = vi.spyOn(HTMLImageElement.prototype, 'src', 'set');
  load.mockImplementation(function (this: HTMLImageElement) {
    // Sets the attribute, because assigning src here would call the mock again.
    this.setAttribute('src', addresses.shift()!);
  });
  const network = notifierProvider(CounterNotifier);
  const container = new ProviderContainer({
    overrides: [
      override(
        imageOriginProvider,
        asyncProvider(() => 'http://pictures'),
      ),
      overrideFamily(latePictureProvider, () => asyncProvider((ref) => ref.watch(network) > 0)),
    ],
  });
  render(
    <ProviderScope container={container}>
      <AmbientColors url="a" />
    </ProviderScope>,
  );
  // Waits until the component has asked about the late picture, so that the increment below comes
  // after the failure.
  await expect.poll(() => container.exists(latePictureProvider('a'))).toBe(true);
  expect(host.querySelector('img')).toBeNull();
  container.read(network.notifier).increment();
  await expect.poll(() => host.querySelector('img')).not.toBeNull();
});
