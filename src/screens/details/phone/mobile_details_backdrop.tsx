/*
 * Shows the large picture behind the head of a title's page, scaled slightly and faded in. One
 * flag sets the pace of the fade and what is seen when loading fails.
 */
import { ArtworkFallback } from '../../../orvy_design/artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { BackdropMotion } from '../../../orvy_design/motion/page_entrances.tsx';
import { StaggeredReveal } from '../../../orvy_design/motion/staggered_reveal.tsx';
import styles from './phone.module.css';

interface MobileDetailsBackdropProps {
  readonly url: string | undefined;
  /** Whether something else leads over from the page before, so that it may take its time. */
  readonly isAnimated: boolean;
}

export function MobileDetailsBackdrop({ url, isAnimated }: MobileDetailsBackdropProps) {
  // An empty address counts as none and goes straight to the fallback, without any motion.
  if (!url) return <ArtworkFallback />;
  // When animated, the picture fades in over 320 ms instead of 120, and a failed one leaves the
  // place empty rather than showing the fallback.
  return (
    <BackdropMotion isAnimated={isAnimated}>
      <StaggeredReveal start={0} length={0.8} startScale={1.04} className={styles.picture}>
        <NetworkArtwork
          url={url}
          sizeFactor={1.05}
          fadeInMs={isAnimated ? 320 : 120}
          errorView={isAnimated ? null : <ArtworkFallback />}
        />
      </StaggeredReveal>
    </BackdropMotion>
  );
}
