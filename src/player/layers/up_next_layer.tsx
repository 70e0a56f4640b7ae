/*
 * Sets the up-next card over the picture and ties it to the player. Whether anything is drawn
 * depends on the card's state alone; the other values only fill it in or place it. Presses go back
 * to the player: the first button plays the next episode, the second ends whatever the current
 * mode has begun.
 */
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { upNextCardInfo } from '../scaffold/episodes/up_next_card_info.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';
import { UpNextOverlay } from './up_next_overlay.tsx';

/** From the edges, and above the controls. */
const MARGIN = 24;
/**
 * Added to the measured height of the controls: controls of 100 pixels put the card at 108, while
 * a height of 0, or a television, leaves it at 24.
 */
const GAP = 8;

export function UpNextLayer({ player, inputs }: LayerProps) {
  const card = usePlayerView(player, 'upNext');
  const isBusy = usePlayerView(player, 'isNavigationBusy');
  const controlsHeight = usePlayerView(player, 'controlsHeight');
  const request = usePlayerView(player, 'request');
  const nextRequest = usePlayerView(player, 'nextRequest');
  const nextEpisodeInfo = usePlayerView(player, 'nextEpisodeInfo');
  const { episodes, upNext } = player;
  // Stands below the hooks, since React needs the same hooks in the same order on each render,
  // card or no card.
  if (!card) return null;
  return (
    <div
      className={styles.upNext}
      data-testid="player:layer:up-next"
      style={{ bottom: !player.isTv && controlsHeight > 0 ? controlsHeight + GAP : MARGIN }}
    >
      <UpNextOverlay
        {...card}
        info={inputs.announcedEpisode ?? upNextCardInfo({ request, nextRequest, nextEpisodeInfo })}
        texts={lookupOrvyL10n(inputs.interfaceLanguage)}
        isTv={player.isTv}
        isBusy={isBusy}
        onPrimary={() => void episodes.playNextEpisode({ isSeen: true })}
        onSecondary={() =>
          card.mode === 'stillWatching' ? upNext.stopStillWatching() : upNext.dismissUpNext()
        }
      />
    </div>
  );
}
