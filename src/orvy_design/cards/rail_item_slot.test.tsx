/*
 * Draws one card of the phone's continue rail in a real browser and measures its picture, as the
 * crop comes from the styles and cannot be read from the markup.
 */
import { expect, test } from 'vitest';
import { asyncProvider, override } from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { imageOriginProvider } from '../artwork/image_origin_provider.ts';
import { onPage } from '../testing/on_page.tsx';
import { RailItemSlot } from './rail_item_slot.tsx';

const { host, render } = testRoot();

/**
 * Upright, 200 × 300, so that an uncropped picture would fail. The closing `#` turns whatever is
 * appended to this origin into a fragment, which leaves the data URL intact.
 */
const POSTER = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="300"><rect width="200" height="300"/></svg>',
)}#`;

test('a poster is cut to the shape of the card', async () => {
  const entry = { id: '1', title: 'Grey Point', progress: 0.4, imageUrl: 'poster', isBusy: false };
  const nothing = () => undefined;
  const origin = override(
    imageOriginProvider,
    asyncProvider(() => POSTER),
  );
  render(
    onPage(
      <RailItemSlot
        index={0}
        entry={entry}
        width={160}
        infoLabel="More"
        onOpen={nothing}
        onLongPress={nothing}
        onInfo={nothing}
      />,
      { surface: 'mobile', overrides: [origin] },
    ),
  );
  // The picture loads asynchronously, so its size is read only once it is marked as shown.
  await expect.poll(() => host.querySelector('img')?.dataset['shown']).toBe('true');
  // 16:9 of the card's width: 160 × 9 / 16 = 90.
  expect(host.querySelector('img')).toMatchObject({ offsetWidth: 160, offsetHeight: 90 });
});
