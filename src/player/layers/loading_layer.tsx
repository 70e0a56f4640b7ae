/*
 * Shows the loader while a stream opens, buffers or is being claimed, with a line of text if it is
 * reconnecting. Opening is told apart from later waits, which are marked as late and may be set
 * aside for the controls. PlayerLayers leaves this layer out once playback has failed.
 */
import backArrow from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { useMedia } from '../../platform/media/use_media.ts';
import { PlayerIconButton } from '../controls/player_icon_button.tsx';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';

/** Says that the picture is still to come, or is waited for. */
export function LoadingLayer({ player, inputs }: LayerProps) {
  const isOpening = usePlayerView(player, 'isOpening');
  const isClaiming = usePlayerView(player, 'isClaiming');
  const isReconnecting = usePlayerView(player, 'isReconnecting');
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const { isLive } = usePlayerView(player, 'request');
  const isBuffering = useMedia(player.engine, 'buffering');
  const { player: texts } = lookupOrvyL10n(inputs.interfaceLanguage);
  // Reconnecting isn't enough by itself: its text appears only during one of these three waits.
  if (!isOpening && !isBuffering && !isClaiming) return null;
  // The controls of a channel show it themselves.
  const isElsewhere = isOpening && isLive && !player.isTv && areControlsShown;
  // A film that is opening is neither late nor aside. If it buffers later with the controls shown,
  // it is both; a channel on a touch surface is then late but not aside. When the controls show
  // the opening themselves, only the loader is left out, not the reconnecting text.
  return (
    <div
      className={`${styles.layer} ${styles.loading}`}
      data-testid="player:layer:loading"
      // A seek in loaded data takes a moment that nobody needs to see.
      data-late={!isOpening}
      data-aside={!isOpening && areControlsShown && (player.isTv || !isLive)}
    >
      {isOpening && player.isTv && !inputs.embedded && <BackButton inputs={inputs} />}
      {!isElsewhere && <BrandLoader tone="mono" size={isLive && !player.isTv ? 'lg' : 'xl'} />}
      {isReconnecting && <p className={styles.reconnecting}>{texts.reconnecting}</p>}
    </div>
  );
}

/**
 * TvLayer renders no controls during opening, so this gives the remote something to press to get
 * out.
 */
function BackButton({ inputs }: Pick<LayerProps, 'inputs'>) {
  return (
    <div className={styles.back}>
      <PlayerIconButton
        icon={backArrow}
        focusKey="player:back-loading"
        label={lookupOrvyL10n(inputs.interfaceLanguage).common.back}
        size={52}
        onPressed={inputs.onExit}
      />
    </div>
  );
}
