/*
 * Shows the small poster in the head of the page, wrapped so that it can fly over from the card
 * that was pressed.
 */
import { ArtworkFallback } from '../../../orvy_design/artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { FlyingPicture } from '../../../orvy_design/motion/flying_picture.tsx';
import styles from './phone.module.css';

interface MobilePosterThumbProps {
  readonly url: string | undefined;
  /** Names the picture that flies over from the page before. */
  readonly tag: string | undefined;
}

/**
 * The wrapper is there even without an address, so a tagged flight has somewhere to land.
 */
export function MobilePosterThumb({ url, tag }: MobilePosterThumbProps) {
  return (
    <FlyingPicture tag={tag} className={styles.poster}>
      {url ? <NetworkArtwork url={url} fadeInMs={120} targetWidth={180} /> : <ArtworkFallback />}
    </FlyingPicture>
  );
}
