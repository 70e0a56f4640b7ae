/*
 * Draws the lower edge of the touch player. For a film it shows the seek bar above a row that
 * starts with the position; for a channel it shows the banner and a row that starts with the live
 * state. The request in the player's view decides between the two, and PlayerBarButtons ends the
 * row in both cases. PlayerBottomBar settles once whether there is a banner and tells LiveState,
 * so that the word for live is not shown twice.
 */
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { usePlayerView } from '../../scaffold/use_player_view.ts';
import { LiveOsdBanner } from '../live_osd/live_osd_banner.tsx';
import { PositionText } from '../position_text.tsx';
import { BackToLiveButton } from './live_buttons.tsx';
import { PlayerBarButtons } from './player_bar_buttons.tsx';
import styles from './player_bottom_bar.module.css';
import { PlayerSeekBar } from './player_seek_bar.tsx';

interface PlayerBottomBarProps extends LayerProps {
  readonly isCompact: boolean;
  readonly isDocked: boolean;
}

/** Where the film stands or what the channel shows, and what can be chosen for it. */
export function PlayerBottomBar({ player, inputs, isCompact, isDocked }: PlayerBottomBarProps) {
  const { isLive } = usePlayerView(player, 'request');
  const knownInfo = usePlayerView(player, 'liveOsdInfo');
  // The banner needs a channel, a bar that is not docked and info that is known. If one of them is
  // missing, info is undefined and LiveState has to show the live mark itself.
  const info = isLive && !isDocked ? knownInfo : undefined;
  return (
    <div className={styles.bar} data-compact={isCompact}>
      {info && (
        <div data-testid="player:inapp-live-banner">
          <LiveOsdBanner
            info={info}
            now={inputs.now()}
            interfaceLanguage={inputs.interfaceLanguage}
            isCompact={isCompact}
          />
        </div>
      )}
      {!isLive && <PlayerSeekBar player={player} inputs={inputs} />}
      <div className={styles.row}>
        {isLive ? (
          <LiveState player={player} inputs={inputs} isNamed={info !== undefined} />
        ) : (
          <PositionText player={player} className={styles.time} />
        )}
        <PlayerBarButtons player={player} inputs={inputs} />
      </div>
    </div>
  );
}

interface LiveStateProps extends LayerProps {
  /** The banner says already that it is live. */
  readonly isNamed: boolean;
}

function LiveState({ player, inputs, isNamed }: LiveStateProps) {
  const isBehindLive = usePlayerView(player, 'isBehindLive');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  // Asked before isNamed, so the way back to the live edge appears with or without the banner.
  if (isBehindLive) {
    return (
      <BackToLiveButton
        label={texts.backToLive}
        onTap={() => player.liveDrift.catchUpToLiveEdge()}
      />
    );
  }
  return isNamed ? null : <span className={styles.live}>{texts.live}</span>;
}
