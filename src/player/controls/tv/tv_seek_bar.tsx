/*
 * Shows the progress of a film as a bar that a remote can focus and move with the arrow keys. The
 * position is reduced to one share, which sets the width of the played part.
 */
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePosition } from '../../scaffold/use_position.ts';
import { seekBarFractions } from '../seek_bar_fractions.ts';
import { seekByArrows } from '../seek_by_arrows.ts';
import styles from './tv_controls.module.css';

export function TvSeekBar({ player, inputs }: LayerProps) {
  const share = usePosition(
    player,
    (position, duration) => seekBarFractions({ position, duration }).played,
  );
  // The handler sits around the focusable part, because key events bubble up to it from the
  // focused element.
  return (
    <div onKeyDown={(event) => seekByArrows(player, event)}>
      <TvFocusable
        region="tv-player-controls"
        label="player:seek-bar"
        spokenName={lookupOrvyL10n(inputs.interfaceLanguage).playerControls.position}
        borderRadius={6}
      >
        <div className={styles.seekBar}>
          <div className={styles.track}>
            <div className={styles.played} style={{ width: `${share * 100}%` }} />
          </div>
        </div>
      </TvFocusable>
    </div>
  );
}
