/*
 * Chooses the group with which the channel picker opens, shows it and hands back the selection, or
 * undefined when there is no group to open or the page is no longer on top.
 */
import { favoriteLiveChannelsProvider } from '../../../live/channels/favorite_live_channels.ts';
import { liveStartGroupsProvider } from '../../../live/channels/live_start_groups.ts';
import { MY_CHANNELS_GROUP } from '../../../live/groups/own_groups.ts';
import type { LiveChannelSelection } from '../../../live/picker/live_channel_selection.ts';
import { showLiveChannelPickerPanel } from '../../../live/picker/panel/show_live_channel_picker_panel.tsx';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../../platform/providers/providers.ts';

/** Lets people pick a channel while nothing plays: among their own first, if they have any. */
export async function openLiveTheaterPicker(
  providers: Reader,
  page: MountedPage,
): Promise<LiveChannelSelection | undefined> {
  // A failed read counts as an empty list. With two favorites the picker opens at their group,
  // with none at the first start group, and with neither it does not open.
  const favorites = await providers.read(favoriteLiveChannelsProvider.future).catch(() => []);
  const [first] = await providers.read(liveStartGroupsProvider.future).catch(() => []);
  const initialGroupKey = favorites.length > 0 ? MY_CHANNELS_GROUP : first?.key;
  // Both reads may take a while; a page that has been covered meanwhile must not open a panel.
  if (initialGroupKey === undefined || !page.isTop) return undefined;
  return showLiveChannelPickerPanel(page, { initialGroupKey });
}
