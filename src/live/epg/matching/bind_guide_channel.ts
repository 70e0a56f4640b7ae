/*
 * Pins a guide channel to a live channel, or takes the pin away. Both ways first ask under which
 * ids bindings of this channel are stored, then remove them through one helper; pinning writes the
 * new binding in between.
 */
import type { Reader } from '../../../platform/providers/providers.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import {
  removeEpgBindingProvider,
  setEpgBindingProvider,
} from '../../../watch_state/change_epg_binding.ts';
import type { GuideChannel } from './guide_channel.ts';
import { presentBindingsProvider } from './present_bindings.ts';

/** Takes the place of whatever was chosen for the channel before, also under another id. */
export async function bindGuideChannel(
  providers: Reader,
  channel: LiveChannel,
  { guideId, channelKey: guideChannelKey }: GuideChannel,
): Promise<void> {
  const { id: channelId, name: channelName, groupName, sourceId } = channel;
  const storedIds = await providers.read(presentBindingsProvider).storedIdsOf(channel);
  const binding = { channelId, guideId, guideChannelKey, sourceId, channelName, groupName };
  // Written before the old ones go, so a failing write leaves the earlier choice in place. The
  // filter below spares the channel's present id, or the binding just stored would be removed
  // again.
  await providers.read(setEpgBindingProvider).call(binding);
  await removeBindings(
    providers,
    storedIds.filter((id) => id !== channelId),
  );
}

/** Leaves the channel to the automatic matching again. */
export async function unbindGuideChannel(providers: Reader, channel: LiveChannel): Promise<void> {
  await removeBindings(
    providers,
    await providers.read(presentBindingsProvider).storedIdsOf(channel),
  );
}

async function removeBindings(providers: Reader, channelIds: readonly string[]): Promise<void> {
  for (const channelId of channelIds)
    await providers.read(removeEpgBindingProvider).call(channelId);
}
