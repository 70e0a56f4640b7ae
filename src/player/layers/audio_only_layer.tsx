/*
 * Lays an icon and a short text over a stream that has no picture. What it shows comes from the
 * player's view state and the engine's buffering flag; the finer states reach the stylesheet as
 * data attributes.
 */
import soundIcon from '@material-symbols/svg-400/rounded/graphic_eq.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { useMedia } from '../../platform/media/use_media.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './status_layers.module.css';

interface AudioOnlyLayerProps extends LayerProps {
  /**
   * When docked, the icon shrinks from 44 to 30 and the longer message is dropped.
   */
  readonly isDocked: boolean;
}

/** Explains a black picture. */
export function AudioOnlyLayer({ player, inputs, isDocked }: AudioOnlyLayerProps) {
  const isAudioOnly = usePlayerView(player, 'isAudioOnly');
  const isOpening = usePlayerView(player, 'isOpening');
  const isClaiming = usePlayerView(player, 'isClaiming');
  const isBuffering = useMedia(player.engine, 'buffering');
  const failure = usePlayerView(player, 'failure');
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const { isLive } = usePlayerView(player, 'request');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  // Opening and failure remove the notice altogether. Buffering and claiming only mark it as
  // waiting, since LoadingLayer shows its loader then.
  if (!isAudioOnly || isOpening || failure) return null;
  // Shown controls set the notice aside for a film, or for anything on TV, but not for a channel
  // on a touch surface.
  return (
    <div
      className={styles.audioOnly}
      data-compact={isDocked}
      data-waiting={isBuffering || isClaiming}
      data-aside={areControlsShown && (player.isTv || !isLive)}
      data-testid="player:layer:audio-only"
    >
      <Icon image={soundIcon} size={isDocked ? 30 : 44} />
      <p className={styles.audioTitle}>{texts.audioOnly}</p>
      {!isDocked && <p className={styles.audioMessage}>{texts.audioOnlyMessage}</p>}
    </div>
  );
}
