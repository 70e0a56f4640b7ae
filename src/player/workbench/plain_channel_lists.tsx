/*
 * Gives the player two ways to choose another channel: a sheet over the page and a docked list.
 * Both show PlainList, which finds the group through the current channel, and both turn the chosen
 * channel into a playback request before handing it on.
 */
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import { liveGroupChannelsProvider } from '../../live/providers/live_group_channels.ts';
import { OutlinedButton } from '../../orvy_design/controls/button.tsx';
import { SheetHeader, showDraggableSheet } from '../../orvy_design/panels/draggable_sheet.tsx';
import type { Layers } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { LiveChannel as Channel } from '../../sources/offer/live_channel.ts';
import { liveChannelRequest } from '../channels/live_channel_request.ts';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';

/** The channels of a group, as plainly as can be, in place of the lists of the live screens. */
export function plainChannelLists(
  providers: Reader,
  layers: Layers,
): Pick<PlayerInputs, 'livePicker' | 'dockedLivePanelBuilder'> {
  const request = (channel: LiveChannel) => liveChannelRequest(providers, channel);
  return {
    async livePicker() {
      // Typed by what close is given: a tap on a channel passes that channel, the header passes
      // nothing.
      const picked = await showDraggableSheet<LiveChannel>(
        layers,
        { initial: 0.7, min: 0.4, max: 0.95 },
        (close) => (
          <>
            <SheetHeader title="Channels" onClose={() => close()} />
            <PlainList onPick={close} />
          </>
        ),
      );
      // Without a pick the empty result goes back as it is, and no request is built.
      return picked && request(picked);
    },
    // Request and info are ignored, because PlainList reads the current channel from the
    // providers. onPick runs only once the request is ready.
    dockedLivePanelBuilder: (_request, _info, onPick) => (
      <PlainList onPick={(channel) => void request(channel).then(onPick)} />
    ),
  };
}

function PlainList({ onPick }: { onPick: (channel: LiveChannel) => void }) {
  const current = useProvider(currentLiveChannelProvider)?.channel;
  // The next hook has to run at each render, so without a current channel the key falls back to ''
  // instead of skipping the call.
  const groupKey = (current && Channel.groupKeyOrName(current)) ?? '';
  // As long as the provider has no value, the list is drawn empty.
  const { value: channels = [] } = useProvider(liveGroupChannelsProvider(groupKey));
  return (
    <div style={{ display: 'grid', gap: 8, padding: 16 }}>
      {channels.map((channel) => (
        <OutlinedButton key={channel.id} onPressed={() => onPick(channel)}>
          {channel.name}
        </OutlinedButton>
      ))}
    </div>
  );
}
