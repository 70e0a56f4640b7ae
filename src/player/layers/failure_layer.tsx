/*
 * Builds the panel shown when playback has failed. The kind of failure picks the message, and
 * retrying is possible in each case; the other actions depend on the surface, the request and the
 * handlers that the inputs provide. The presses go to the player's own parts for failures,
 * sources, channels and episodes, so this layer keeps no state.
 */
import errorIcon from '@material-symbols/svg-400/rounded/error-fill.svg';
import retryIcon from '@material-symbols/svg-400/rounded/refresh.svg';
import { isEpisodePlayback } from '../../catalog/episodes/listed_episode.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { OrvyStateAction } from '../../orvy_design/state_panel/state_actions.tsx';
import type { LayerProps } from '../scaffold/layer_props.ts';
import type { PlayerView } from '../scaffold/player_view.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';

/**
 * Shared by the retry button and the secondary actions, so they have the same priority and region
 * and differ by focusId.
 */
const FOCUS = { autofocusPriority: 100, focusRegion: 'tv-player-controls' };

interface FailureLayerProps extends LayerProps {
  /**
   * Doubles as the key of the message in the player texts, so a new kind needs a text of the same
   * name.
   */
  readonly kind: NonNullable<PlayerView['failure']>;
  /** Beside the list of channels. */
  readonly isDocked: boolean;
}

/** Says why nothing plays, and what can be done. */
export function FailureLayer({ player, inputs, kind, isDocked }: FailureLayerProps) {
  const seconds = usePlayerView(player, 'countdownSeconds');
  const mayChangeSource = usePlayerView(player, 'mayChangeSource');
  const request = usePlayerView(player, 'request');
  const isNavigationBusy = usePlayerView(player, 'isNavigationBusy');
  const { isTv, failures, sources, channels, episodes } = player;
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  // With 5 seconds left the label reads "Change source (5)". Only undefined drops the number; 0
  // would still be shown.
  const countdown = seconds === undefined ? '' : ` (${seconds})`;

  const secondaryActions: OrvyStateAction[] = [];
  // Both are needed: the player must allow the change, and the inputs must have a handler for it.
  if (mayChangeSource && inputs.onTryAnotherSource) {
    secondaryActions.push({
      ...FOCUS,
      label: `${texts.player.changeSource}${countdown}`,
      focusId: 'player:change-source',
      onPressed: () => sources.changeSourceFromFailure(),
    });
  }
  // A docked player already has the channels beside it, so it needs no button to open them.
  if (request.isLive && inputs.livePicker && !isDocked) {
    secondaryActions.push({
      ...FOCUS,
      label: texts.playerControls.channels,
      focusId: 'player:other-channel',
      onPressed: () => void channels.openLivePicker(),
    });
  }
  // While navigation is busy the button stays in its place but loses its handler, so a second
  // press does nothing.
  if (isTv && isEpisodePlayback(request)) {
    secondaryActions.push({
      ...FOCUS,
      label: texts.playerControls.nextEpisode,
      focusId: 'player:next-episode',
      onPressed: isNavigationBusy ? undefined : () => void episodes.playNextEpisode(),
    });
  }
  // Away from TV, CloseLayer provides the way out of a film instead.
  if (isTv) {
    secondaryActions.push({
      ...FOCUS,
      label: texts.common.close,
      focusId: 'player:close',
      onPressed: inputs.onExit,
    });
  }
  return (
    <div
      className={`${styles.layer} ${styles.failure}`}
      data-testid="player:layer:error"
      data-tv={isTv}
    >
      <OrvyStatePanel
        density={isTv ? 'page' : 'overlay'}
        tone="error"
        icon={errorIcon}
        title={texts.player.errorTitle}
        message={texts.player[kind]}
        primaryAction={{
          ...FOCUS,
          label: texts.common.retry,
          icon: retryIcon,
          focusId: 'player:retry',
          onPressed: () => void failures.retryAfterFailure(),
        }}
        secondaryActions={secondaryActions}
      />
    </div>
  );
}
