/*
 * Tests the channel panel in a real browser, from its opening to the result it ends with. `open`
 * renders `Opener`, which shows the panel as soon as there is a page and passes its result to
 * `onEnd`; a call with `undefined` means that it closed without a pick. The tests then act through
 * keys, clicks and typing, and find chips and tiles by their `data-focus-id`. Most effects arrive
 * after some renders, so they are polled for instead of being read at once.
 */
import { useEffect } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page as browserPage, userEvent } from 'vitest/browser';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { overrideValue, type Reader } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { channelOf, channelsOf, groupOf } from '../../catalog/testing/channels.ts';
import { liveSearchQueryProvider } from '../../channels/live_search_query.ts';
import type { LiveIndexGroup } from '../../groups/live_catalog_index.ts';
import { MY_CHANNELS_GROUP } from '../../groups/own_groups.ts';
import type { LiveChannelSelection } from '../live_channel_selection.ts';
import { firstStar, pickerOverrides } from '../testing/picker_overrides.ts';
import { showLiveChannelPickerPanel } from './show_live_channel_picker_panel.tsx';

type Options = Parameters<typeof showLiveChannelPickerPanel>[1];

const { render } = testRoot();
const news = channelsOf(60, 'News');
const favorites = channelsOf(2, 'Own');
/**
 * Set by `Opener`, so a test can reach the providers of the rendered tree. It is to be read only
 * after the panel has appeared.
 */
let providers: Reader;
const onEnd = vi.fn<(selection?: LiveChannelSelection) => void>();
beforeEach(async () => {
  // The mock is shared by the tests, and several of them compare its whole list of calls.
  onEnd.mockReset();
  // The last test's panel gives its focus to whatever is there by then.
  await new Promise<void>((resolve) => void afterNextFrame(resolve));
});

function Opener({ options }: { options: Options }) {
  const page = usePage();
  const container = useProviders();
  // The page may be missing at first, and the effect runs again once it is there. A new `options`
  // object would open another panel, so a test passes one object and keeps it.
  useEffect(() => {
    providers = container;
    if (page) void showLiveChannelPickerPanel(page, options).then(onEnd);
  }, [page, options, container]);
  return null;
}

/** Groups "News" with 60 channels and "Empty", others without any, and two favourites. */
function open(surface: AppSurface, options: Options, others?: readonly LiveIndexGroup[]): void {
  const overrides = pickerOverrides(news, favorites, others);
  render(onPage(<Opener options={options} />, { surface, overrides }));
}

/**
 * Finds only tiles that are in the document: `null` can also mean that the long list has not
 * rendered that row.
 */
const tile = (name: string) =>
  document.querySelector<HTMLElement>(
    `[data-focus-id="player:live-channel-picker:channel:s1:${name}"]`,
  );
const press = (name: string) => tile(name)?.click();
/**
 * Takes what follows the last colon: "player:live-channel-picker:channel:s1:News 50" gives "News
 * 50", and a group chip gives its key. A name with a colon in it would be cut.
 */
const nameOf = (element: Element | null | undefined) =>
  element?.getAttribute('data-focus-id')?.split(':').at(-1);
/** The channels that are marked as playing. */
const current = () =>
  [...document.querySelectorAll('[data-current=true] [data-focus-id]')].map(nameOf);
const focused = () => nameOf(document.activeElement);

test('a remote begins at the channel that plays, and stays among the channels up to the last one', async () => {
  // The channels run from "News 0" to "News 59", so index 50 is far enough down to need scrolling.
  open('tv', { currentChannelId: news[50]?.id, initialGroupKey: 'News' });
  await expect.poll(focused).toBe('News 50');
  // Climbs from the tile to its row, and from there two levels up to the element whose top edge
  // the rows are measured against.
  const list = tile('News 50')!.closest('[data-row]')!.parentElement!.parentElement!;
  // Two are seen above it.
  const place = tile('News 48')!.getBoundingClientRect().top - list.getBoundingClientRect().top;
  expect(Math.abs(place)).toBeLessThan(10);
  // Holds the key for 20 key events. From 50 that would lead to 70, so the focus must stop at 59.
  await userEvent.keyboard('{ArrowDown>20/}');
  expect(focused()).toBe('News 59');
  // Leads to the selected group, not to the chip nearest to the last row; right then returns to
  // the channel that was left.
  await userEvent.keyboard('{ArrowLeft}');
  expect(focused()).toBe('News');
  await userEvent.keyboard('{ArrowRight}');
  expect(focused()).toBe('News 59');
});

test('a remote gets from each group into its own channels, and nowhere from the edges', async () => {
  open('tv', { initialGroupKey: 'News' });
  await expect.poll(focused).toBe('News 0');
  const after = async (key: string) => {
    await userEvent.keyboard(`{${key}}`);
    return focused();
  };
  // Nothing lies to the right of the channels, so the focus stays.
  expect(await after('ArrowRight')).toBe('News 0');
  expect(await after('ArrowLeft')).toBe('News');
  // Moving down only moves the focus; "News" is still the open group.
  expect(await after('ArrowDown')).toBe('Empty');
  expect(await after('ArrowLeft')).toBe('Empty');
  // This right opens "Empty" and does not go into the channels of "News", which are still on
  // screen beside it.
  expect(await after('ArrowRight')).toBe('Empty');
  await expect.poll(() => tile('News 0')).toBeNull();
  // "Empty" is open now but has no channels, so right has nowhere to go.
  expect(await after('ArrowRight')).toBe('Empty');
  expect(await after('ArrowUp')).toBe('News');
  // Again the first right only opens the group. The second one, once the tiles are back, enters
  // it.
  expect(await after('ArrowRight')).toBe('News');
  await expect.poll(() => tile('News 0')).not.toBeNull();
  expect(await after('ArrowRight')).toBe('News 0');
});

test('a pick is marked at once and the list stays, unless it can not be played', async () => {
  const onPicked = vi.fn<(selection: LiveChannelSelection) => Promise<boolean>>();
  open('desktop', { currentChannelId: news[0]?.id, initialGroupKey: 'News', onPicked });
  await expect.poll(current).toEqual(['News 0']);
  // Holds the resolver of the latest pick, so the test decides when the player answers and can
  // look at the mark before that.
  let answer = (_isPlayed: boolean): void => undefined;
  onPicked.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  press('News 1');
  await expect.poll(current).toEqual(['News 1']);
  // The refused pick gives the mark back to the channel that had it before.
  answer(false);
  await expect.poll(current).toEqual(['News 0']);
  press('News 2');
  await expect.poll(current).toEqual(['News 2']);
  expect(onEnd).not.toHaveBeenCalled();
  // The answer for this channel is still pending, but it is marked already, so a second press
  // closes the panel and hands over no selection.
  press('News 2');
  await expect.poll(() => onEnd.mock.calls).toEqual([[undefined]]);
});

test('a channel of the own ones brings their list along', async () => {
  open('desktop', { initialGroupKey: MY_CHANNELS_GROUP });
  await expect.poll(() => tile('Own 1')).not.toBeNull();
  press('Own 1');
  await expect
    .poll(() => onEnd.mock.lastCall)
    .toEqual([{ channel: favorites[1], channelIds: favorites.map(({ id }) => id) }]);
});

test('a group that is gone gives way to the first one, and its channels are found by their names', async () => {
  open('desktop', { initialGroupKey: 'Gone' });
  // The first group here is the one of the favorites, which shows "Own 0".
  await expect.poll(() => tile('Own 0')).not.toBeNull();
  // The spaces at the ends are ignored and a part of a name is enough: "wn 1" is in "Own 1" but
  // not in "Own 0".
  await userEvent.fill(document.querySelector('[role=dialog] input')!, ' wn 1 ');
  await expect.poll(() => tile('Own 0')).toBeNull();
  expect(tile('Own 1')).not.toBeNull();
});

test('a search in the header closes the list, which would hide what it finds', async () => {
  open('desktop', { initialGroupKey: 'News', onPicked: async () => true });
  await expect.poll(() => tile('News 0')).not.toBeNull();
  const header = providers.read(liveSearchQueryProvider.notifier);
  // A blank query finds nothing that the panel could hide, so it must not close it.
  header.set(' ');
  expect(onEnd).not.toHaveBeenCalled();
  header.set('one');
  await expect.poll(() => onEnd.mock.calls).toEqual([[undefined]]);
});

test.each([
  ['desktop', 'closes over what it found'],
  ['tv', 'stays: nothing lies below it'],
] as const)('after a search, the list of a %s %s', async (surface, _outcome) => {
  // The search is set before the panel opens, so this covers the check at the start and not a
  // later change.
  const overrides = [...pickerOverrides(news), overrideValue(liveSearchQueryProvider, 'one')];
  render(onPage(<Opener options={undefined} />, { surface, overrides }));
  const isClosed = () => onEnd.mock.calls.length > 0;
  // Waits for either outcome, the closing or the focus on the first channel. Only the next line
  // tells which one belongs to the surface, so a wrong one fails at once and not by a timeout.
  await expect.poll(() => isClosed() || focused() === 'News 0').toBe(true);
  expect(isClosed()).toBe(surface === 'desktop');
});

test('a list that opens late takes no letters from who types in the header', async () => {
  const view = (
    <>
      <input autoFocus aria-label="Search" />
      <Opener options={undefined} />
    </>
  );
  render(onPage(view, { surface: 'desktop', overrides: pickerOverrides(news) }));
  // The panel ends by itself with nothing picked, as the field had the focus first.
  await expect.poll(() => onEnd.mock.calls).toEqual([[undefined]]);
  await expect.element(browserPage.getByLabelText('Search')).toHaveFocus();
});

test('channels of one name are told apart, also while one of them is searched for', async () => {
  // Both would read "TF1" without their quality, so it has to stay in the name, while the prefix
  // "FR:" is dropped.
  const twins = ['FR: TF1 HD', 'TF1 SD'].map((name) => channelOf(name));
  render(
    onPage(<Opener options={{}} />, { surface: 'desktop', overrides: pickerOverrides(twins) }),
  );
  const named = (name: string) => browserPage.getByText(name, { exact: true });
  await expect.element(named('TF1 SD')).toBeVisible();
  // Only one of the two is left now, yet its name must not shrink to "TF1".
  await userEvent.fill(document.querySelector('[role=dialog] input')!, 'hd');
  await expect.element(named('TF1 SD')).not.toBeInTheDocument();
  await expect.element(named('TF1 HD')).toBeVisible();
});

test('the mouse tells groups apart whose names are cut alike', async () => {
  const name = 'US ▸ UNITED STATES OF AMERICA LOCALS EAST';
  open('desktop', {}, [groupOf(name)]);
  await userEvent.hover(browserPage.getByRole('radio', { name }));
  await expect.element(browserPage.getByRole('tooltip')).toHaveTextContent(name);
});

test('a search begins at its first channel, wherever the one stands that plays', async () => {
  // The list first stands at row 50. The search matches all 60 channels, so only a new start
  // brings "News 0" into view.
  open('desktop', { currentChannelId: news[50]?.id, initialGroupKey: 'News' });
  await expect.poll(() => tile('News 50')).not.toBeNull();
  await userEvent.fill(document.querySelector('[role=dialog] input')!, 'news');
  await expect.element(browserPage.getByText('News 0', { exact: true })).toBeInViewport();
});

test('names can be read in a window that is zoomed to twice its size', async () => {
  await browserPage.viewport(640, 400);
  // The size of the window outlasts the test, so it is put back even if an expectation fails.
  onTestFinished(() => browserPage.viewport(960, 540));
  open('desktop', { initialGroupKey: 'News' });
  await expect.poll(() => tile('News 0')).not.toBeNull();
  const name = browserPage.getByText('News 0', { exact: true }).element();
  // Text that is wider than its box would be cut off, and `scrollWidth` would exceed
  // `clientWidth`.
  expect(name.scrollWidth).toBeLessThanOrEqual(name.clientWidth);
});

test('the first star leaves people in their group, also in one that nobody chose', async () => {
  const first = firstStar();
  const overrides = [...pickerOverrides(news), first.override];
  // Asks for the favorites while there are none, so the panel falls back to "News" without anyone
  // having chosen it.
  const options = { initialGroupKey: MY_CHANNELS_GROUP };
  render(onPage(<Opener options={options} />, { surface: 'desktop', overrides }));
  await expect.poll(() => tile('News 0')).not.toBeNull();
  // Now the group that was asked for exists. It would hold "News 3" alone, so "News 0" still being
  // there shows that the panel did not switch to it.
  first.star(news[3]!);
  const own = browserPage.getByRole('radio', { name: 'My channels' });
  await expect.element(own).not.toBeChecked();
  expect(tile('News 0')).not.toBeNull();
});
