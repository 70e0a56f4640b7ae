/*
 * Draws the middle band of the TV controls and sends its presses to the player's transport.
 * Skipping by 10 either way is offered for films only, while play and pause is there for channels
 * too. The engine's playing state picks the icon and label of the middle button, which name what a
 * press will do.
 */
import forwardIcon from '@material-symbols/svg-400/rounded/forward_10.svg';
import pauseIcon from '@material-symbols/svg-400/rounded/pause-fill.svg';
import playIcon from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import rewindIcon from '@material-symbols/svg-400/rounded/replay_10.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useMedia } from '../../../platform/media/use_media.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { PlayerIconButton } from '../player_icon_button.tsx';
import styles from './tv_controls.module.css';

/** Plays, pauses and skips; a channel only pauses. */
export function TvTransportRow({ player, inputs }: LayerProps) {
  const playing = useMedia(player.engine, 'playing');
  const { isLive } = usePlayerView(player, 'request');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  const { transport } = player;
  // The entry point is the button in the middle, the only one that is drawn for both films and
  // channels. On a skip button it would be missing as soon as a channel plays.
  return (
    <div className={styles.transport}>
      {!isLive && (
        <PlayerIconButton
          icon={rewindIcon}
          focusKey="player:rewind"
          label={texts.rewind}
          size={52}
          onPressed={() => transport.skipBy(-10)}
        />
      )}
      <PlayerIconButton
        icon={playing ? pauseIcon : playIcon}
        focusKey="player:play-pause"
        label={playing ? texts.pause : texts.play}
        size={84}
        isEntryPoint
        onPressed={() => transport.togglePlayPause()}
      />
      {!isLive && (
        <PlayerIconButton
          icon={forwardIcon}
          focusKey="player:forward"
          label={texts.forward}
          size={52}
          onPressed={() => transport.skipBy(10)}
        />
      )}
    </div>
  );
}
