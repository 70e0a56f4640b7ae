/*
 * Runs the phone's channel picker in a real browser and checks where its list opens, what it
 * remembers and how it fits the screen. Before each test a page is rendered with 60 channels, the
 * 41st playing and the list already open; the last two tests render a page of their own. Rows are
 * found by test ids, and scrolling is done on the list's element itself.
 */
import { useEffect, useState } from 'react';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { clearSavedScrollOffsets } from '../../../orvy_design/layout/saved_scroll_offsets.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { asyncProvider, override, overrideFamily } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { channelsOf, groupOf } from '../../catalog/testing/channels.ts';
import { currentLiveChannelProvider } from '../../channels/current_live_channel.ts';
import { liveChannelSearchProvider } from '../../channels/live_channel_search.ts';
import { liveStartGroupsProvider } from '../../channels/live_start_groups.ts';
import { recentLiveChannelsProvider } from '../../channels/recent_live_channels.ts';
import { firstStar, pickerOverrides } from '../testing/picker_overrides.ts';
import { LiveChannelPicker } from './live_channel_picker.tsx';
import { showLivePickerSheet } from './show_live_picker_sheet.tsx';

const { host, render } = testRoot();
/**
 * Named "News 0" to "News 59", so index 40, the 41st, is "News 40".
 */
const news = channelsOf(60, 'News');

/** The list of channels while the 41st plays, with a button that closes and opens it, and one for a list over the page. */
function Lists() {
  const around = usePage();
  const [isOpen, setIsOpen] = useState(false);
  const current = useProviders().read(currentLiveChannelProvider.notifier);
  // Selected in an effect, because changing a provider while rendering would be a side effect of
  // the render.
  useEffect(() => current.select(news[40]!), [current]);
  return (
    <div style={{ height: 500 }}>
      <FilledButton onPressed={() => setIsOpen(!isOpen)}>List</FilledButton>
      <FilledButton onPressed={() => around && void showLivePickerSheet(around)}>
        Over the page
      </FilledButton>
      {isOpen && <LiveChannelPicker onSelect={() => undefined} />}
    </div>
  );
}

beforeEach(async () => {
  // Scroll offsets outlive the component that saved them, so without this a test could open its
  // list where the one before left it.
  clearSavedScrollOffsets();
  const overrides = [
    ...pickerOverrides(news),
    overrideFamily(liveChannelSearchProvider, (text) =>
      asyncProvider(() => news.filter(({ name }) => text && name.toLowerCase().includes(text))),
    ),
    override(
      recentLiveChannelsProvider,
      asyncProvider<readonly LiveChannel[]>(() => []),
    ),
  ];
  render(onPage(<Lists />, { surface: 'mobile', overrides }));
  // The list starts closed; each test that uses it expects it open.
  await turnList();
});

/**
 * Toggles, so calling it twice unmounts the picker and mounts a new one.
 */
const turnList = () => page.getByRole('button', { name: 'List' }).click();
const field = page.getByTestId('live:mobile-search');
/**
 * The scrolling element lies two levels above a row. A change to the list's markup has to be
 * followed here.
 */
const list = () => host.querySelector('[data-row]')!.parentElement!.parentElement!;
const isInSight = (name: string) =>
  expect.element(page.getByTestId(`live:mobile-row:s1:${name}`)).toBeInViewport();

test('each text that is searched for begins at its first result, and stays where people left it', async () => {
  await isInSight('News 40');
  await page.getByTestId('live:mobile-search-open').click();
  await field.fill('new');
  await isInSight('News 0');
  // At 68 pixels for a row without a programme, 3000 / 68 is about 44.1, so News 45 is the first
  // row in full view.
  list().scrollTo({ top: 3000 });
  await isInSight('News 45');
  // Both texts match all 60 channels, so only the changed text can bring the list back to its top.
  await field.fill('news');
  await isInSight('News 0');
  list().scrollTo({ top: 2000 });
  await isInSight('News 30');
  // Closed and opened again, the picker has lost its own state: the search and the position have
  // to come from what was kept outside it.
  await turnList();
  await turnList();
  await isInSight('News 30');
});

test('a list that opens with its last search keeps the field when its text is deleted', async () => {
  await page.getByTestId('live:mobile-search-open').click();
  await field.fill('9');
  await isInSight('News 9');
  await turnList();
  await turnList();
  await field.click();
  await userEvent.keyboard('{Backspace}');
  // With no text left the group's list returns, and it opens around the playing channel again.
  await isInSight('News 40');
  await expect.element(field).toHaveFocus();
});

test('a list that was opened sideways has room for its names once the phone is upright', async () => {
  // The size of the window is shared by the tests, so it is put back even when this one fails.
  onTestFinished(() => page.viewport(960, 540));
  await page.viewport(844, 390);
  await page.getByRole('button', { name: 'Over the page' }).click();
  const width = () =>
    page.getByTestId('live:mobile-side-panel').element().getBoundingClientRect().width;
  // Sideways the panel takes 45% of the width: 0.45 × 844 is about 380 pixels.
  await expect.poll(width).toBeCloseTo(0.45 * 844, 0);
  await page.viewport(390, 844);
  await expect.poll(width).toBeGreaterThan(300);
  // Beside it people close it.
  expect(width()).toBeLessThan(390 - 40);
});

test('the first list that somebody sees opens at a group in the middle, which is in sight', async () => {
  const groups = Array.from({ length: 30 }, (_, place) => groupOf(`Group ${place}`));
  // Replaced by the promise's resolve, whose executor runs at once, so the test decides when the
  // start groups arrive.
  let decide = (): void => undefined;
  const decided = new Promise<void>((resolve) => (decide = resolve));
  const overrides = [
    ...pickerOverrides([], [], groups),
    override(
      liveStartGroupsProvider,
      asyncProvider(() => decided.then(() => groups.slice(20))),
    ),
  ];
  const picker = <LiveChannelPicker key="first" onSelect={() => undefined} />;
  render(onPage(picker, { surface: 'mobile', overrides }));
  const chip = page.getByRole('radio', { name: 'Group 20' });
  // Checked while the start groups are still pending; otherwise a chip that was selected from the
  // beginning would pass as well.
  await expect.element(chip).not.toBeChecked();
  decide();
  await expect.element(chip).toBeChecked();
  await expect.element(chip).toBeInViewport();
});

test('the first star, here or on another device, leaves people in their list', async () => {
  const first = firstStar();
  const overrides = [...pickerOverrides(news), first.override];
  const picker = <LiveChannelPicker onSelect={() => undefined} />;
  // While nothing plays, unlike in the list before.
  render(<div key="idle">{onPage(picker, { surface: 'mobile', overrides })}</div>);
  // Waits until the group is chosen, since the star must come after that to show that it doesn't
  // move people.
  await expect.element(page.getByRole('radio', { name: 'News' })).toBeChecked();
  first.star(news[3]!);
  await expect.element(page.getByRole('radio', { name: 'My channels' })).not.toBeChecked();
  // Nothing plays here, so the list begins at its first row and not near News 40.
  await isInSight('News 0');
});
