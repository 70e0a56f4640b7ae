/*
 * Measures the banner as it is laid out in a browser, since it matters where the texts end and not
 * just that they exist. One test squeezes overlong texts into a narrow banner, the other checks
 * what gives way in the channel's row when the name needs the room.
 */
import { expect, test } from 'vitest';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { placeOf } from '../../../platform/testing/place_of.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { LiveOsdBanner } from './live_osd_banner.tsx';

const { host, render } = testRoot();

test('the longest names and titles end within the banner', () => {
  const long = 'The Harbour Master and the Seven Lamps of the Northern Coast '.repeat(3);
  const channel = { channelId: '101', channelName: long, groupTitle: long, isFavorite: false };
  const info = { ...channel, nowTitle: long, nextTitle: long };
  const banner = <LiveOsdBanner info={info} now={new Date()} interfaceLanguage="en" />;
  render(onPage(<div style={{ width: 360 }}>{banner}</div>, { surface: 'mobile' }));
  const texts = [...host.querySelectorAll('p, span')];
  // Proves that texts were found at all: with an empty list the loop below would pass without
  // checking anything.
  expect(texts.map(({ textContent }) => textContent)).toContain('LIVE');
  // The right edge of each box is held against the 360 pixels of the wrapper.
  for (const text of texts) expect(text.getBoundingClientRect().right).toBeLessThanOrEqual(360);
});

// The two names differ only in their ending: at 480 pixels the shorter one leaves room for the
// group, the longer one doesn't.
test.each([
  ['Harbour Sports Main Event 4K', true],
  ['Harbour Sports Main Event 4K (backup)', false],
])('the name of "%s" comes before its group, and the number always shows', (name, hasGroup) => {
  const groupTitle = 'Sports of the Northern Coast and the Islands';
  const info = { channelId: '1', channelName: name, channelNumber: 449, groupTitle };
  const banner = (
    <LiveOsdBanner info={{ ...info, isFavorite: false }} now={new Date()} interfaceLanguage="en" />
  );
  render(onPage(<div style={{ width: 480 }}>{banner}</div>, { surface: 'tv' }));
  // The name has to end before the live mark begins, so a long name may not run into it.
  expect(placeOf(name, host).right).toBeLessThan(placeOf('LIVE', host).left);
  expect(placeOf('CH 449', host).right).toBeLessThanOrEqual(480);
  // Of what isn't shown there is no text.
  expect(host.innerText.includes(groupTitle)).toBe(hasGroup);
});
