/*
 * Drives the channels panel with the keys of a remote in a real browser page and looks at which
 * element has the focus. The tests open it through a button that calls showChannels with a small
 * pretended session, whose channels each test can hold back, change or let fail. They start with
 * openAtOnce where the answer is late or fails, and otherwise with open, which also waits until
 * the first channel has the focus.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { Override } from '../../../platform/providers/providers.ts';
import { withResolvers } from '../../../platform/providers/with_resolvers.ts';
import { nextFrame } from '../../../platform/testing/next_frame.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { showChannels } from './channels_panel.tsx';

const { render } = testRoot();

/**
 * Two channels with the group in their ids, so that 'News' gives 'News 1' and 'News 2'. The first
 * of these ids is the one that open waits for.
 */
const channelsOf = (group: string): readonly ListedChannel[] =>
  [1, 2].map((number) => ({
    id: `${group} ${number}`,
    name: `${group} ${number}`,
    isCurrent: false,
    isFavorite: false,
  }));

/**
 * The label of the focused element, such as 'groups:News' or 'channels:News 1'; undefined when
 * that element carries none.
 */
const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];

/** Opens the list of channels at one of these groups. */
async function open(
  groupIds: readonly string[],
  activeGroupId: string,
  channels: (group: string) => unknown = channelsOf,
  overrides?: readonly Override[],
): Promise<void> {
  await openAtOnce(groupIds, activeGroupId, channels, overrides);
  // Keys pressed earlier would go to whatever had the focus before the channels came. A test with
  // its own channels must therefore give one of them the id of the group followed by ' 1'.
  await expect.poll(focused).toBe(`channels:${activeGroupId} 1`);
}

/**
 * Returns right after the click, without waiting for an answer, so that a test can act while the
 * panel is still empty.
 */
async function openAtOnce(
  groupIds: readonly string[],
  activeGroupId: string,
  channels: (group: string) => unknown,
  overrides?: readonly Override[],
): Promise<void> {
  const groups = groupIds.map((id) => ({ id, title: id, channelCount: 2 }));
  const session = {
    order: { wishes: { interfaceLanguage: 'en' }, words: { liveSearchLabel: 'Search' } },
    questions: { groups: async () => ({ activeGroupId, groups }), channels },
  } as unknown as TvSession;
  const Opener = () => {
    const layers = useRouter();
    return <button onClick={() => void showChannels(layers, session)}>Open</button>;
  };
  render(onPage(<Opener />, { surface: 'tv', overrides }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
}

test('OK that is pressed before the channels are there leads nowhere else', async () => {
  const come = withResolvers<readonly ListedChannel[]>();
  await openAtOnce(['News'], 'News', () => come.promise);
  // The promise is still open here, so these presses fall into the time in which the panel has
  // neither channels nor buttons to offer.
  for (let press = 0; press < 3; press++) {
    await userEvent.keyboard('{Enter}');
    await nextFrame();
  }
  // Looks at the focus in the same callback that first sees a channel in the page. Polling could
  // miss a focus that began on a button and moved on later. The observer has to be there before
  // the promise resolves, or the insertion could pass unseen.
  const focusedFirst = new Promise((resolve) => {
    const look = () => document.querySelector('[data-first=true]') && resolve(focused());
    new MutationObserver(look).observe(document.body, { subtree: true, childList: true });
  });
  come.resolve(channelsOf('News'));
  expect(await focusedFirst).toBe('channels:News 1');
});

test('a list that stays open in standby then names the present programmes, in the rows that it had', async () => {
  const time = new FakeTime();
  const [harbour, island] = channelsOf('News');
  let listed: readonly unknown[] = [harbour, { ...island, nowTitle: 'Evening Quay' }];
  await open(['News'], 'News', () => listed, time.overrides);
  await expect.element(page.getByText('Evening Quay')).toBeVisible();
  // The later answer lacks the first channel. Its row has to stay all the same, because it has the
  // focus; only the programme of the second one may change.
  listed = [{ ...island, nowTitle: 'Morning Quay' }];
  time.standBy(8 * 3_600_000);
  await time.pass(1000);
  await expect.element(page.getByText('Morning Quay')).toBeVisible();
  expect(focused()).toBe('channels:News 1');
});

test('a list that fails still leads to the search', async () => {
  // The groups do come here, but the failed channels make the whole opening answer an empty one.
  // With no channel to focus, the search button takes the focus.
  await openAtOnce(['News'], 'News', () => Promise.reject(new Error('No answer')));
  await expect.poll(focused).toBe('panel:Search');
});

test('Right leads into the channels of the group it is pressed on', async () => {
  const filmsCome = withResolvers<readonly ListedChannel[]>();
  // The films are held back, which keeps the channels of the news beside the group list while
  // Films is already the chosen group.
  await open(['News', 'Films'], 'News', (group) =>
    group === 'Films' ? filmsCome.promise : channelsOf(group),
  );
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return focused();
  };
  expect(await press('{ArrowLeft}')).toBe('groups:News');
  expect(await press('{ArrowDown}')).toBe('groups:Films');

  // The first Right only chooses the group. The second finds that the channels shown are still
  // those of another group and moves nothing.
  expect(await press('{ArrowRight}')).toBe('groups:Films');
  await expect.element(page.getByRole('radio', { name: 'Films' })).toBeChecked();
  // Those of the news are still there.
  expect(await press('{ArrowRight}')).toBe('groups:Films');
  // From here on the shown group and the focused one are the same, so the next Right may enter the
  // list.
  filmsCome.resolve(channelsOf('Films'));
  await expect.element(page.getByText('Films 2')).toBeVisible();
  expect(await press('{ArrowRight}')).toBe('channels:Films 1');
});

test('Right leads into the channels also past the buttons above them, and to those from a group without any', async () => {
  await open(['Own', 'Empty'], 'Own', (group) => (group === 'Own' ? channelsOf(group) : []));
  // The first channel stands lower than the buttons.
  document.querySelector<HTMLElement>('[data-first=true]')!.style.marginTop = '200px';
  // With the first channel pushed down by 200 pixels, a button above is nearer to the group. Right
  // still has to reach the channel, since the group list focuses it directly.
  await userEvent.keyboard('{ArrowLeft}');
  expect(focused()).toBe('groups:Own');
  await userEvent.keyboard('{ArrowRight}');
  expect(focused()).toBe('channels:Own 1');
  // Left returns to Own, Down goes to Empty and Right chooses it. Once the channels of Own are
  // gone, another Right finds no channel and is left to the ordinary navigation, which ends on a
  // button above.
  await userEvent.keyboard('{ArrowLeft}{ArrowDown}{ArrowRight}');
  await expect.element(page.getByText('Own 1')).not.toBeInTheDocument();
  await userEvent.keyboard('{ArrowRight}');
  expect(focused()).toMatch('panel:');
});

test("a remote begins behind a group's heading, which plays nothing", async () => {
  const [harbour, island] = channelsOf('News');
  // The heading comes first in the list, so the focus has to skip it both on opening and on the
  // way back from the groups. The second channel takes the id 'News 1' because open waits for that
  // one.
  await open(['News'], 'News', () => [
    { ...harbour, id: 'heading', name: '##### NEWS #####' },
    { ...island, id: 'News 1' },
  ]);
  await userEvent.keyboard('{ArrowLeft}{ArrowRight}');
  expect(focused()).toBe('channels:News 1');
});

test('the group of the present channel is in sight, wherever it stands', async () => {
  // With 60 groups, number 40 lies far below the first screenful unless the list scrolls to it.
  const ids = Array.from({ length: 60 }, (_, index) => `Group ${index}`);
  await open(ids, 'Group 40');
  const group = page.getByRole('radio', { name: 'Group 40' });
  await expect.element(group).toBeInViewport();
  // Being in the viewport is also true of a row at the very edge. The 100 pixels on both sides ask
  // for a place nearer to the middle.
  const { top, bottom } = group.element().getBoundingClientRect();
  expect([top > 100, bottom < innerHeight - 100]).toEqual([true, true]);
});
