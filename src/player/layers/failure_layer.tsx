import errorIcon from '@material-symbols/svg-400/rounded/error-fill.svg';
import retryIcon from '@material-symbols/svg-400/rounded/refresh.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { OrvyStateAction } from '../../orvy_design/state_panel/state_actions.tsx';
import { useEpisodeButtons } from '../controls/use_episode_buttons.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import type { PlayerView } from '../scaffold/player_view.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';

const FOCUS = { autofocusPriority: 100, focusRegion: 'tv-player-controls' };

interface FailureLayerProps extends LayerProps {
  readonly kind: NonNullable<PlayerView['failure']>;
  /** Beside the list of channels. */
  readonly isDocked: boolean;
}

/** Says why nothing plays, and what can be done. */
export function FailureLayer({ player, inputs, kind, isDocked }: FailureLayerProps) {
  const seconds = usePlayerView(player, 'countdownSeconds');
  const mayChangeSource = usePlayerView(player, 'mayChangeSource');
  const { isLive } = usePlayerView(player, 'request');
  const nextEpisode = useEpisodeButtons({ player, inputs }).find(
    ({ focusKey }) => focusKey === 'player:next-episode',
  );
  const { isTv, failures, sources, channels } = player;
  const texts = lookupOrvyL10n(inputs.interfaceLanguage);
  const countdown = seconds === undefined ? '' : ` (${seconds})`;

  const secondaryActions: OrvyStateAction[] = [];
  if (mayChangeSource && inputs.onTryAnotherSource) {
    secondaryActions.push({
      ...FOCUS,
      label: `${texts.player.changeSource}${countdown}`,
      focusId: 'player:change-source',
      onPressed: () => sources.changeSourceFromFailure(),
    });
  }
  if (isLive && inputs.livePicker && !isDocked) {
    secondaryActions.push({
      ...FOCUS,
      label: texts.playerControls.channels,
      focusId: 'player:other-channel',
      onPressed: () => void channels.openLivePicker(),
    });
  }
  if (isTv && nextEpisode) {
    const { label, focusKey: focusId, onPressed } = nextEpisode;
    secondaryActions.push({ ...FOCUS, label, focusId, onPressed });
  }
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
