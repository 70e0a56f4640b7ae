/*
 * Puts together the controls over the picture: a top row, the transport controls and the bottom
 * bar. The player's request and failure decide which of them appear, so a live channel has no
 * title row and a failure takes the transport controls away. The height measured here chooses the
 * compact form, which goes to the children as a prop and to the styles as a data attribute.
 */
import backArrow from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { CONTROLS } from '../../keys/player_key_shortcuts.tsx';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { PlayerTitle } from '../../title/player_title.tsx';
import { useControlsHeight } from '../use_controls_height.ts';
import { useHeight } from '../use_height.ts';
import styles from './in_app_player_controls.module.css';
import { LiveChannelsButton } from './live_buttons.tsx';
import { PlayerBottomBar } from './player_bottom_bar.tsx';
import { PlayerControlButton } from './player_control_button.tsx';
import { PlayerTransportControls } from './player_transport_controls.tsx';

/** Lower than this, as on a phone held sideways, everything gets smaller. */
const COMPACT_BELOW = 420;

/**
 * When docked, the button for the list is left out, as the list is already in view.
 */
interface InAppPlayerControlsProps extends LayerProps {
  /** Beside the list of channels. */
  readonly isDocked: boolean;
}

/** The controls for a finger or the mouse. */
export function InAppPlayerControls({ player, inputs, isDocked }: InAppPlayerControlsProps) {
  // For a live channel the top row holds at most the button for the list, and that also needs a
  // `livePicker` among the inputs.
  const { isLive } = usePlayerView(player, 'request');
  // A failure removes only the transport controls; the top row and the bottom bar are still drawn.
  const failure = usePlayerView(player, 'failure');
  // Until a height is measured it counts as infinite, so the controls begin in their full size.
  const [area, height = Infinity] = useHeight();
  // This ref sits on the bottom bar alone, while `area` spans all the controls.
  const bottom = useControlsHeight(player);
  // The limit itself is not compact: a height of 419 gets the small form, 420 the full one.
  const isCompact = height < COMPACT_BELOW;
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  return (
    <div
      ref={area}
      className={styles.controls}
      data-docked={isDocked}
      data-compact={isCompact}
      data-testid="player:inapp-controls"
      {...CONTROLS}
    >
      {isLive && !isDocked && inputs.livePicker && (
        <div className={styles.top}>
          <LiveChannelsButton
            label={texts.channels}
            onTap={() => void player.channels.openLivePicker()}
          />
        </div>
      )}
      {!isLive && <PlayerTopBar player={player} inputs={inputs} />}
      {!failure && (
        <PlayerTransportControls player={player} inputs={inputs} isCompact={isCompact} />
      )}
      <div ref={bottom} className={styles.bottom}>
        <PlayerBottomBar
          player={player}
          inputs={inputs}
          isCompact={isCompact}
          isDocked={isDocked}
        />
      </div>
    </div>
  );
}

/** Names the film. Its way out lies over it, and stays while the controls come and go. */
function PlayerTopBar({ player, inputs }: LayerProps) {
  // Only an embedded player has its close button in this row, and it calls `onExit`. Otherwise an
  // empty slot takes the button's place, so the title comes second in the row either way.
  const request = usePlayerView(player, 'request');
  return (
    <div className={styles.top}>
      {inputs.embedded ? (
        <PlayerControlButton
          icon={backArrow}
          label={lookupOrvyL10n(inputs.interfaceLanguage).common.close}
          size={44}
          testId="player:inapp-back"
          onPressed={inputs.onExit}
        />
      ) : (
        <div className={styles.slot} />
      )}
      <PlayerTitle request={request} />
    </div>
  );
}
