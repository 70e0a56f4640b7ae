/*
 * Draws the large buttons in the middle of the touch player: back, play or pause, and forward. The
 * icons follow the state of the media engine, and presses go to the player's transport. For a
 * channel the same container stays without buttons and holds just a loader while the player is
 * opening.
 */
import forwardIcon from '@material-symbols/svg-400/rounded/forward_10.svg';
import pauseIcon from '@material-symbols/svg-400/rounded/pause-fill.svg';
import playIcon from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import rewindIcon from '@material-symbols/svg-400/rounded/replay_10.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { useMedia } from '../../../platform/media/use_media.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import styles from './in_app_player_controls.module.css';
import { PlayerControlButton } from './player_control_button.tsx';

/**
 * Diameters in logical pixels: side is for the two skip buttons, center for play and pause.
 */
const SIZES = { side: 52, center: 72 };
const COMPACT_SIZES = { side: 46, center: 64 };

interface PlayerTransportControlsProps extends LayerProps {
  readonly isCompact: boolean;
}

/** Plays, pauses and skips. A channel has nothing of it, but shows here that it comes. */
export function PlayerTransportControls(props: PlayerTransportControlsProps) {
  const { player, inputs, isCompact } = props;
  const { isLive } = usePlayerView(player, 'request');
  const isOpening = usePlayerView(player, 'isOpening');
  const playing = useMedia(player.engine, 'playing');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  const { transport, controls } = player;
  const { side, center } = isCompact ? COMPACT_SIZES : SIZES;
  // Comes after all the hooks, because React needs them in the same order at every render, and the
  // request may change between a film and a channel.
  if (isLive) {
    return (
      <div className={styles.transport}>{isOpening && <BrandLoader tone="mono" size="xl" />}</div>
    );
  }
  // Toggles first and then reveals the controls. The skip buttons call the transport alone, by -10
  // and 10.
  const playOrPause = (): void => {
    transport.togglePlayPause();
    controls.revealControls();
  };
  // The middle button shows what a press will do, not what is going on: the pause icon and its
  // label while the media plays, the play icon otherwise.
  return (
    <div className={styles.transport} data-compact={isCompact}>
      <PlayerControlButton
        icon={rewindIcon}
        label={texts.rewind}
        size={side}
        testId="player:inapp-rewind"
        onPressed={() => transport.skipBy(-10)}
      />
      <PlayerControlButton
        icon={playing ? pauseIcon : playIcon}
        label={playing ? texts.pause : texts.play}
        size={center}
        testId="player:inapp-play-pause"
        onPressed={playOrPause}
      />
      <PlayerControlButton
        icon={forwardIcon}
        label={texts.forward}
        size={side}
        testId="player:inapp-forward"
        onPressed={() => transport.skipBy(10)}
      />
    </div>
  );
}
