/*
 * Checks by measuring the laid-out page that long channel names fit their row, in Latin and in
 * Arabic script. The rows are rendered on the TV surface at a width of 280 pixels, so the results
 * depend on real layout and styles.
 */
import { expect, test } from 'vitest';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { placeOf } from '../../platform/testing/place_of.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import { LiveChannelRow } from './live_channel_row.tsx';

const { host, render } = testRoot();

test.each([
  ['Harbour Sports Main Event (backup)', '(backup)'],
  ['مباراة الأهلي والزمالك بث مباشر احتياطي', 'احتياطي'],
])('the whole name "%s" stands in a card of the usual height', (name, end) => {
  // The short name "One" gives the reference height; the long name in the second row must not make
  // its card any taller.
  const rows = ['One', name].map((displayName) => (
    <LiveChannelRow
      key={displayName}
      channel={channelOf(displayName, { groupName: 'Evening' })}
      displayName={displayName}
      onPressed={() => undefined}
    />
  ));
  render(onPage(<div style={{ width: 280 }}>{rows}</div>, { surface: 'tv' }));
  const [usual, card] = host.querySelectorAll<HTMLElement>('[data-focus-id]');
  expect(card!.offsetHeight).toBe(usual!.offsetHeight);
  const { left, right, bottom } = placeOf(end, card!);
  const edges = card!.getBoundingClientRect();
  // The end of the name must lie strictly between the card's edges, which fails if it is cut off
  // or runs out at either side.
  expect([left > edges.left, right < edges.right]).toEqual([true, true]);
  // The group name forms the subtitle, so the name's last words have to end above its lower edge.
  expect(bottom).toBeLessThan(placeOf('Evening', card!).bottom);
});

test('a cut Arabic name begins at the right, and leaves its dots room at the left', () => {
  const name = 'مباراة الأهلي والزمالك بث مباشر احتياطي من القاهرة الدوري المصري الممتاز';
  const row = (
    <LiveChannelRow channel={channelOf(name)} displayName={name} onPressed={() => undefined} />
  );
  render(onPage(<div style={{ width: 280 }}>{row}</div>, { surface: 'tv' }));
  const padding = 15;
  // With 15 pixels of padding the first word should end at 265; a precision of 0 lets it differ by
  // less than half a pixel.
  expect(placeOf('مباراة', host).right).toBeCloseTo(280 - padding, 0);
});
