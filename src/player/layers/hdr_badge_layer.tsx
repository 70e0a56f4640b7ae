/*
 * Shows a small badge with the HDR format, worked out from the gamma of the engine's video.
 */
import { useMedia } from '../../platform/media/use_media.ts';
import { hdrLabelOf } from '../scaffold/decoding/hdr_label.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './status_layers.module.css';

/** Names the HDR format of the picture, as long as the controls show. */
export function HdrBadgeLayer({ player }: LayerProps) {
  // There may be no video details, in which case the label is worked out from undefined.
  const label = hdrLabelOf(useMedia(player.engine, 'video')?.gamma);
  const areControlsShown = usePlayerView(player, 'areControlsShown');
  const isOpening = usePlayerView(player, 'isOpening');
  // Without a label there is no badge, and none shows during opening even if the controls do.
  if (!label || !areControlsShown || isOpening) return null;
  return (
    <div className={styles.hdr} data-testid="player:layer:hdr-badge">
      {label}
    </div>
  );
}
