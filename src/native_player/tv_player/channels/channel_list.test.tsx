/*
 * Renders channel lists in a real browser and measures them, since what counts here is layout and
 * focus: where the present channel stands, which rows come first and which later, and whether the
 * texts of a row have room. The session holds no more than the rendering needs.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { placeOf } from '../../../platform/testing/place_of.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { ChannelList } from './channel_list.tsx';

const { host, render } = testRoot();

/**
 * Has the language and the words only; to choose a channel or change a favourite, a test would
 * need more of the session.
 */
const session = {
  order: { wishes: { interfaceLanguage: 'en' }, words: { liveNextTemplate: 'Next: {title}' } },
} as unknown as TvSession;
const harbour = { id: 'harbour', name: 'Harbour News', isCurrent: false, isFavorite: false };

/**
 * No list in these tests has 900 channels, so one that isn't empty counts as cut.
 */
function GroupOf900({ channels }: { channels: readonly ListedChannel[] }) {
  const nothing = () => undefined;
  return (
    <ChannelList {...{ session, channels }} layers={useRouter()} total={900} close={nothing} />
  );
}

test('a list that is cut says where the other channels are, but not one that nothing came for', async () => {
  const lists = [[harbour], []].map((channels, index) => (
    <GroupOf900 key={index} channels={channels} />
  ));
  render(onPage(lists, { surface: 'tv' }));
  // Fails where two of them say so.
  await expect.element(page.getByText('Find the others with Search.')).toBeVisible();
});

// The list starts with up to ten rows before the present channel. Place 3 has fewer than that
// above it, 200 has plenty on both sides, and 299 is the last of 300.
test.each([3, 200, 299])(
  'a long list begins at channel %s, which plays, and the rest follows',
  async (place) => {
    const channels = Array.from({ length: 300 }, (_, index) => ({
      ...harbour,
      id: `${index}`,
      name: 'Harbour Sports Main Event (backup)',
      nowTitle: 'The evening news',
      nextTitle: 'The weather',
      nowProgress: 0.5,
      isCurrent: index === place,
    }));
    render(
      onPage(
        <div style={{ display: 'flex', width: 360, height: 400 }}>
          {<GroupOf900 channels={channels} />}
        </div>,
        {
          surface: 'tv',
        },
      ),
    );
    const focused = () => document.activeElement as HTMLElement;
    const rows = () => host.querySelectorAll('[data-focus-id]').length;
    expect(focused().dataset['focusId']).toBe(`channels:${place}`);
    // Has to be read before anything is awaited, while the other rows are still to come. For
    // channel 200 the list has rows 190 to 209 by then, 20 of 300.
    expect(rows()).toBeLessThan(300);
    const { top } = focused().getBoundingClientRect();
    expect(top).toBeGreaterThan(0);
    expect(focused().getBoundingClientRect().bottom).toBeLessThan(400);
    await expect.poll(rows).toBe(300);
    // The rows above have taken the place of the spacer, 190 of them for channel 200, and the
    // focused row must not have moved by that.
    expect(focused().getBoundingClientRect().top).toBeCloseTo(top);
  },
);

test('a long name is whole, and the focus changes no height and covers nothing', () => {
  const match = { ...harbour, name: 'EVENT 01 | Harbour vs Island City', isFavorite: true };
  const onAir = { ...match, nowTitle: 'The first half of the match', nowProgress: 0.5 };
  // The rows differ in what takes up room: a number beside a star, a star or a number missing, a
  // short name, then a programme with its progress, and at last the next one too.
  const channels = [
    { ...match, number: 449 },
    { ...match, isFavorite: false },
    { ...match, name: 'City', number: 450 },
    { ...onAir, number: 451 },
    { ...onAir, nextTitle: 'The second half of the match' },
  ].map((channel, index) => ({ ...channel, id: `${index}` }));
  const list = <GroupOf900 channels={channels} />;
  render(onPage(<div style={{ width: 360 }}>{list}</div>, { surface: 'tv' }));
  const rows = [...host.querySelectorAll<HTMLElement>('[data-focus-id]')];
  const heights = rows.map(({ offsetHeight }) => offsetHeight);
  for (const row of rows) {
    row.focus();
    expect(rows.map(({ offsetHeight }) => offsetHeight)).toEqual(heights);
    // "City" ends each of the names, so its right edge inside the row shows that the name isn't
    // cut at the side.
    expect(placeOf('City', row).right).toBeLessThan(row.getBoundingClientRect().right);
    expect(overlapsIn(row)).toEqual([]);
  }
});

/** What covers each other by more than the edges of its box. */
function overlapsIn(row: HTMLElement) {
  // In pixels, and to be exceeded in both directions: boxes from 0 to 20 and from 17 to 40 share 3
  // and pass, from 15 on they share 5 and count if their heights overlap as much.
  const edge = 4;
  // Leaves out elements that contain others, as a parent covers its own children anyway.
  const parts = [...row.querySelectorAll('*')].filter((part) => part.childElementCount === 0);
  const boxes = parts.map((part) => part.getBoundingClientRect());
  // Each box is compared with those after it, so a pair is measured once and no box with itself.
  return boxes.flatMap((one, index) =>
    boxes
      .slice(index + 1)
      .filter(
        (other) =>
          Math.min(one.right, other.right) - Math.max(one.left, other.left) > edge &&
          Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > edge,
      ),
  );
}
