import { ArtworkFallback } from '../../../orvy_design/artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import styles from './phone.module.css';

interface MobilePosterThumbProps {
  readonly url: string | undefined;
  /** Names the picture that flies over from the page before. */
  readonly tag: string | undefined;
}

export function MobilePosterThumb({ url, tag }: MobilePosterThumbProps) {
  return (
    <div className={styles.poster} data-hero-tag={tag}>
      {url ? <NetworkArtwork url={url} fadeInMs={120} targetWidth={180} /> : <ArtworkFallback />}
    </div>
  );
}
