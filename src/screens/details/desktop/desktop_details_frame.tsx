/*
 * Lays out a title's page for the desktop: the picture with its scrim, then the children, then the
 * back button, all inside one scroll wrapper. The frame knows nothing of loading or failure; it
 * gets an address for the picture and draws whatever content it is handed.
 */
import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ArtworkFallback } from '../../../orvy_design/artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { PageBackButton } from '../../../orvy_design/controls/page_back_button.tsx';
import { PageBackButtonSlot } from '../../../orvy_design/controls/page_back_button_slot.tsx';
import { HeroScrim } from '../../../orvy_design/hero/hero_scrim.tsx';
import { DelayedFadeIn } from '../../../orvy_design/motion/page_entrances.tsx';
import { DesktopScrollWrapper } from '../../../orvy_design/shells/desktop/desktop_scroll_wrapper.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import styles from './desktop_details.module.css';

interface DesktopDetailsFrameProps {
  /**
   * Without an address ArtworkFallback takes the picture's place.
   */
  readonly artUrl: string | undefined;
  /** A `DesktopTitleHeader`, and what follows below the picture. */
  readonly children: ReactNode;
}

/** A title's page on a desktop: a high picture, and all that scrolls with it. */
export function DesktopDetailsFrame({ artUrl, children }: DesktopDetailsFrameProps) {
  const { common } = useTexts();
  // Back goes to /home when pop returns false, so the button leads somewhere in either case.
  const router = useRouter();
  return (
    <DelayedFadeIn>
      <DesktopScrollWrapper>
        <div className={styles.page}>
          <div className={styles.hero}>
            <div className={styles.backdrop}>
              {artUrl ? <Backdrop key={artUrl} url={artUrl} /> : <ArtworkFallback />}
            </div>
            <HeroScrim />
          </div>
          {children}
          <PageBackButtonSlot>
            <PageBackButton
              label={common.back}
              onPressed={() => router.pop() || router.go('/home')}
            />
          </PageBackButtonSlot>
        </div>
      </DesktopScrollWrapper>
    </DelayedFadeIn>
  );
}

/**
 * Keyed by its address where it is used, so another picture mounts a new Backdrop and doesn't
 * reuse the state of the old one.
 */
function Backdrop({ url }: { url: string }) {
  // ArtworkFallback depends on a missing address, not on a failed load; for that the error view is
  // null, and nothing is put in its place.
  return (
    <div className={styles.settling}>
      <NetworkArtwork
        url={url}
        alignment={[0.2, -0.35]}
        fadeInMs={320}
        sizeFactor={1.08}
        errorView={null}
      />
    </div>
  );
}
