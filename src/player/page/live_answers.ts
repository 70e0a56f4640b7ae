/*
 * Binds the player's questions about channels to the app's providers, so it can switch channels
 * and describe them without knowing any list.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import { buildLiveChannelOsdInfo } from '../channels/live_channel_osd.ts';
import {
  adjacentLiveChannelRequest,
  liveChannelByNumberRequest,
  presentLiveChannelRequest,
} from '../channels/other_live_channel.ts';
import type { LiveAnswers } from '../scaffold/player_inputs.ts';

/** What a player asks about channels. */
export function liveAnswers(providers: Reader): LiveAnswers {
  return {
    // The player's request is left unused: the neighbour is worked out from the providers, as are
    // the answers below.
    adjacentLiveChannel: (_request, direction) => adjacentLiveChannelRequest(providers, direction),
    liveChannelByNumber: (_request, number) => liveChannelByNumberRequest(providers, number),
    presentLiveChannel: () => presentLiveChannelRequest(providers),
    liveOsdInfo: () => buildLiveChannelOsdInfo(providers),
  };
}
