/*
 * Binds a provider reader into one object of callbacks through which a native player asks about
 * live channels: which one to zap to, which to list or search, what the guide shows, what past
 * programme to play and which to mark as a favourite. The work is done in the functions it calls.
 * The object itself keeps nothing between calls, so an answer depends on what the providers hold
 * at that moment.
 */
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { buildLiveChannelOsdInfo } from '../../player/channels/live_channel_osd.ts';
import {
  adjacentLiveChannelRequest,
  liveChannelByNumberRequest,
} from '../../player/channels/other_live_channel.ts';
import type { NativeLiveAnswers } from '../host/native_player_host_inputs.ts';
import {
  listLiveChannelGroupsForNative,
  listLiveChannelsForNative,
  readZapHistoryForNative,
  searchLiveChannelsForNative,
} from './channel_lists.ts';
import { playCatchupForNative } from './play_catchup.ts';
import { readEpgRangeForNative } from './read_epg_range.ts';
import { selectLiveChannelForNative } from './select_channel.ts';
import { toggleLiveChannelFavoriteForNative } from './toggle_channel_favorite.ts';

/** What a native player learns of channels; each answer is read anew. */
export function nativeLiveAnswers(providers: Reader): NativeLiveAnswers {
  return {
    // The size of the step is dropped: -3 gives -1 and 5 gives 1. A direction of 0 gives 1 too.
    resolveAdjacent: (direction) => adjacentLiveChannelRequest(providers, direction < 0 ? -1 : 1),
    resolveByNumber: (number) => liveChannelByNumberRequest(providers, number),
    osdInfo: () => buildLiveChannelOsdInfo(providers),
    listChannelGroups() {
      // Read inside the call, not when the object is built, so the texts follow a language that
      // changes while the player is open.
      const texts = lookupOrvyL10n(providers.read(appLocaleProvider));
      return listLiveChannelGroupsForNative(providers, texts);
    },
    listChannels: (groupId) => listLiveChannelsForNative(providers, groupId),
    searchChannels: (query) => searchLiveChannelsForNative(providers, query),
    readZapHistory: () => readZapHistoryForNative(providers),
    channelSelected: (id, groupId) => selectLiveChannelForNative(providers, id, groupId),
    readEpgRange: (ids, from, to) => readEpgRangeForNative(providers, ids, from, to),
    findCatchup: (order) => playCatchupForNative(providers, order),
    toggleChannelFavorite: (id) => toggleLiveChannelFavoriteForNative(providers, id),
  };
}
