/*
 * Shows a card's picture from the network, with a skeleton while it loads. A card without an
 * address and one whose picture fails end up with the same film icon.
 */
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { Icon } from '../icons/icon.tsx';
import { SkeletonBox } from '../skeleton/skeleton_box.tsx';
import styles from './card_artwork.module.css';

const FADE_IN_MS = 120;

/** The picture of a card, or what stands for it. */
export function CardArtwork({ url }: { url: string | undefined }) {
  // An empty string counts as no address too, so nothing is requested for it.
  if (!url) return <CardPlaceholder />;
  return (
    <NetworkArtwork
      url={url}
      fadeInMs={FADE_IN_MS}
      placeholder={<SkeletonBox />}
      errorView={<CardPlaceholder />}
    />
  );
}

export function CardPlaceholder() {
  return (
    <div className={styles.placeholder}>
      <Icon image={movie} size={34} />
    </div>
  );
}
