/*
 * Opens the channel picker that fits the surface and turns a choice into a playback request.
 * Mobile gets a sheet, other surfaces a panel that starts at the current channel and its group. On
 * a desktop the panel's picks go through `onPick` while it stays open; otherwise the choice ends
 * the picker and comes back as the returned request.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import { liveGroupChannelsProvider } from '../../live/channels/live_group_channels.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { groupOfChannel } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { MY_CHANNELS_GROUP } from '../../live/groups/own_groups.ts';
import type { LiveChannelSelection } from '../../live/picker/live_channel_selection.ts';
import { showLivePickerSheet } from '../../live/picker/mobile/show_live_picker_sheet.tsx';
import { showLiveChannelPickerPanel } from '../../live/picker/panel/show_live_channel_picker_panel.tsx';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { liveChannelRequest } from './live_channel_request.ts';

interface PickerOpening {
  /** The player's. */
  readonly page: MountedPage;
  /** For picks that leave the list open, as on a desktop. */
  readonly onPick: (request: PlaybackRequest) => Promise<boolean>;
  /**
   * Reaches the panel only; the mobile sheet is opened without it.
   */
  readonly autoDismissMs?: number;
}

/** Opens the list of channels over a player, at the one that plays. Ends with another one to play, if there is. */
export async function openLiveChannelPicker(
  providers: Reader,
  { page, onPick, autoDismissMs }: PickerOpening,
): Promise<PlaybackRequest | undefined> {
  // With no present channel there is nothing to open the list at, so no picker is shown.
  const current = await providers.read(presentLiveChannelProvider.future);
  if (!current) return undefined;
  const surface = appSurfaceOf(providers);
  // Lets `play` close the panel from outside, through the signal handed over below.
  const list = new AbortController();
  const play = async ({ channel, channelIds }: LiveChannelSelection): Promise<boolean> => {
    // Building the request already marks the channel as watched, before `onPick` tells whether it
    // plays.
    const isPlayed = await onPick(await liveChannelRequest(providers, channel, channelIds));
    // Why it isn't lies behind the list.
    if (!isPlayed) list.abort();
    return isPlayed;
  };
  // The group key is awaited among the panel's arguments, so the panel opens only once the key is
  // known.
  const picked = await (surface === 'mobile'
    ? showLivePickerSheet(page)
    : showLiveChannelPickerPanel(page, {
        currentChannelId: current.id,
        initialGroupKey: await initialGroupKey(providers),
        autoDismissMs,
        signal: list.signal,
        onPicked: surface === 'desktop' ? play : undefined,
      }));
  // Picking the channel that played when the list opened counts like closing the list: there is no
  // request, and playback isn't started anew.
  if (!picked || picked.channel.id === current.id) return undefined;
  return liveChannelRequest(providers, picked.channel, picked.channelIds);
}

/** Its channels are looked for while the list comes in. */
async function initialGroupKey(providers: Reader): Promise<string | undefined> {
  const current = providers.read(currentLiveChannelProvider);
  // A channel watched from a list of its own, with ids, starts in the viewer's own channels, and
  // so does having no current channel.
  if (!current || current.channelIds?.length) return MY_CHANNELS_GROUP;
  const index = providers.read(liveCatalogIndexProvider);
  // An index that is already there is used at once; only without one is its future awaited.
  const group = groupOfChannel(index.value ?? (await index.future), current.channel);
  if (group) providers.read(liveGroupChannelsProvider(group.key));
  return group?.key;
}
