/*
 * Two brief notices for live channels: a banner that names the new channel and the number being
 * typed on the remote or keyboard. Both mirror the player's view state and have no timers of their
 * own.
 */
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { LiveOsdFlash } from './live_osd_flash.tsx';
import styles from './status_layers.module.css';

/** Names a new channel for a moment, unless the controls do. */
export function ChannelFlashLayer({ player, inputs }: LayerProps) {
  const info = usePlayerView(player, 'liveOsdInfo');
  const isFlashing = usePlayerView(player, 'isChannelFlashing');
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const isOpening = usePlayerView(player, 'isOpening');
  // The controls take precedence over the banner, and it waits until the channel has opened.
  if (!info || !isFlashing || areControlsShown || isOpening) return null;
  return (
    <LiveOsdFlash info={info} now={inputs.now()} interfaceLanguage={inputs.interfaceLanguage} />
  );
}

/** The channel number that is being typed. */
export function ChannelDigitsLayer({ player }: Pick<LayerProps, 'player'>) {
  // PlayerLayers puts this above the failure panel, so a number can be seen while it is typed
  // there too.
  const digits = usePlayerView(player, 'channelDigits');
  if (digits === '') return null;
  return (
    <div className={styles.digits} data-testid="player:layer:live-digits">
      {digits}
    </div>
  );
}
