/*
 * Offers a close button over anything that isn't live and hands the press to inputs.onExit. It
 * fades together with the controls, but stays up while the stream opens or after it failed, when
 * the touch controls are absent or inert.
 */
import backArrow from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { PlayerControlButton } from '../controls/touch/player_control_button.tsx';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import { FadingLayer } from './fading_layer.tsx';
import styles from './layers.module.css';

/** The way out of a film, also while nothing plays yet or any more. */
export function CloseLayer({ player, inputs }: LayerProps) {
  const { isLive } = usePlayerView(player, 'request');
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const isOpening = usePlayerView(player, 'isOpening');
  const failure = usePlayerView(player, 'failure');
  // Comes after the hooks because React needs the same hook calls on every render, even if the
  // request changes from a film to a channel.
  if (isLive) return null;
  return (
    <FadingLayer
      isShown={areControlsShown || isOpening || failure !== undefined}
      testId="player:layer:mobile-back"
    >
      <div className={styles.close}>
        <PlayerControlButton
          icon={backArrow}
          label={lookupOrvyL10n(inputs.interfaceLanguage).common.close}
          size={44}
          testId="player:inapp-back"
          onPressed={inputs.onExit}
        />
      </div>
    </FadingLayer>
  );
}
