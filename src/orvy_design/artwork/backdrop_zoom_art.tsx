import styles from './backdrop_zoom_art.module.css';
import { NetworkArtwork, positionOf } from './network_artwork.tsx';

const FADE_IN_MS = 380;
const ALIGNMENT = [0.2, -0.35] as const;
/** How much larger it is when it appears. */
const ZOOM = 1.06;

/** A large picture that slowly settles when it is first shown. */
export function BackdropZoomArt({ url }: { url?: string }) {
  if (!url) return <div className={styles.empty} />;
  return (
    <div className={styles.clip}>
      <div className={styles.zoom} style={{ scale: ZOOM, transformOrigin: positionOf(ALIGNMENT) }}>
        <NetworkArtwork url={url} alignment={ALIGNMENT} fadeInMs={FADE_IN_MS} sizeFactor={ZOOM} />
      </div>
    </div>
  );
}
