/*
 * Drives the TV view by remote keys alone, from the panel through the picker to a picked channel.
 * It does so with and without a last channel, since the other channels have to be reachable in
 * both cases.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { channelOf, channelsOf } from '../../../live/catalog/testing/channels.ts';
import { liveStartChannelProvider } from '../../../live/channels/live_start_channel.ts';
import { pickerOverrides } from '../../../live/picker/testing/picker_overrides.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, override } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { TvLiveChannelView } from './tv_live_channel_view.tsx';
import type { TvLiveEntryView } from './use_tv_live_entry.ts';

const { render } = testRoot();
const news = channelsOf(3, 'News');
const own = channelsOf(2, 'Own');
const focused = () => document.activeElement?.getAttribute('data-focus-id');

test.each([
  ['that another device keeps busy', channelOf('Last'), 'live:tv-resume'],
  ['that is gone', undefined, 'live:tv-browse'],
])('a last channel %s leaves the way to the others', async (_why, last, first) => {
  const openPickedChannel = vi.fn<TvLiveEntryView['openPickedChannel']>();
  const overrides = [
    ...pickerOverrides(news, own),
    override(
      liveStartChannelProvider,
      asyncProvider(() => last),
    ),
  ];
  // Settled from the beginning, so the view skips the tuning placeholder and shows its panel.
  const entry = { isSettled: true, openPickedChannel };
  render(onPage(<TvLiveChannelView entry={entry} />, { surface: 'tv', overrides }));
  await expect.poll(focused).toBe(first);
  // With a last channel, down moves from resuming to browsing. Without one browsing already has
  // the focus, and the same keys still open the picker.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  // The picker opens at the people's own channels, not at the news, because there are favorites.
  await expect.poll(focused).toBe('player:live-channel-picker:channel:s1:Own 0');
  await userEvent.keyboard('{ArrowDown}{Enter}');
  const channelIds = own.map(({ id }) => id);
  // The second of the two own channels is picked, and the ids of both go along as the list around
  // it.
  expect(openPickedChannel).toHaveBeenCalledExactlyOnceWith({ channel: own[1], channelIds });
});
