/*
 * Frames a title's page on a TV and lends its picture to two registries outside the page. Url,
 * height and loading state go out to them, and the scroll offset that the content reports through
 * ArtScrollScope follows under the same owner. Inside the frame the content cross-fades whenever
 * the status changes: a ready title follows the reveal animation, any other state the plain fade.
 */
import { AnimatePresence, motion } from 'motion/react';
import { type ReactNode, useCallback, useEffect, useLayoutEffect, useState } from 'react';
import type { ShownTitle } from '../../../catalog/own_titles/shown_title.ts';
import { useAvailableHeight } from '../../../orvy_design/layout/use_available_height.ts';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { RevealAnimationScope } from '../../../orvy_design/motion/staggered_reveal.tsx';
import {
  ambientThumbnail,
  backdropArtFromUrl,
} from '../../../orvy_design/page_art/backdrop_art.tsx';
import {
  useBackdropArtRegistry,
  useTvAmbientRegistry,
} from '../../../orvy_design/page_art/page_art_scopes.ts';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';
import { ArtScrollScope } from './art_scroll_scope.ts';
import styles from './tv_details.module.css';
import { useDetailsEntrance } from './use_details_entrance.ts';

const CHANGE_MS = 220;
const NO_ART = 'detail:art:none';

interface TvDetailsArtFrameProps {
  readonly artUrl: string | undefined;
  readonly status: ShownTitle<unknown>['status'];
  readonly children: ReactNode;
}

/** A title's page on a TV: the shell paints its picture, and its parts come and go with the page. */
export function TvDetailsArtFrame({ artUrl, status, children }: TvDetailsArtFrameProps) {
  const [ruler, height] = useAvailableHeight();
  const { reveal, fade } = useDetailsEntrance(status === 'ready');
  const reportScroll = usePageArt({ artUrl, height, isLoading: status === 'loading' });
  return (
    <ArtScrollScope value={reportScroll}>
      <div ref={ruler} className={styles.frame}>
        <AnimatePresence initial={false}>
          <motion.div
            key={status}
            className={styles.state}
            initial={{ opacity: 0 }}
            animate={{ opacity: 1 }}
            exit={{ opacity: 0 }}
            transition={{ duration: motionAwareDuration(CHANGE_MS) / 1000 }}
          >
            {status === 'ready' ? (
              <RevealAnimationScope value={reveal}>{children}</RevealAnimationScope>
            ) : (
              <AnimatedBox className={styles.state} style={{ opacity: fade.value }}>
                {children}
              </AnimatedBox>
            )}
          </motion.div>
        </AnimatePresence>
      </div>
    </ArtScrollScope>
  );
}

interface PageArt {
  readonly artUrl: string | undefined;
  readonly height: number;
  readonly isLoading: boolean;
}

/** Lays the picture behind the page; the answer has it scroll along. */
function usePageArt({ artUrl, height, isLoading }: PageArt): (offset: number) => void {
  // An empty object that serves only by its identity, as the key of this page in both registries.
  // It has to stay the same over all renders, or the cleanup would not find the entry.
  const [owner] = useState(() => ({}));
  // A better picture that comes later would only flicker.
  const [url, setUrl] = useState(artUrl);
  // The first url wins: undefined, then A, then B stays at A. Setting it while rendering makes
  // React render again before any effect runs, and it cannot loop, as url is then defined.
  if (url === undefined && artUrl !== undefined) setUrl(artUrl);
  const art = useBackdropArtRegistry();
  const ambient = useTvAmbientRegistry();
  const animation = usePageAnimation();

  useLayoutEffect(() => {
    // Without a finite height there is nothing to measure the picture by. A page on its way out
    // keeps what it registered last.
    if (!Number.isFinite(height) || animation.status === 'reverse') return;
    // 63% of the height, held between 340 and 700: 1080 gives 680.4, 500 gives 315 and so 340,
    // 1200 gives 756 and so 700.
    const extent = Math.min(Math.max(0.63 * height, 340), 700);
    // A title that still loads may yet get a picture, so undefined is registered for it; only
    // after loading does a missing url count as having none.
    const isUnknown = url === undefined && isLoading;
    art?.register(
      owner,
      isUnknown ? undefined : backdropArtFromUrl(url, NO_ART, extent),
      animation,
    );
    ambient?.register(owner, url, url === undefined ? null : ambientThumbnail(url), animation);
  }, [owner, art, ambient, animation, url, height, isLoading]);
  // Kept apart from the effect above. As its cleanup, this would take the picture away for a
  // moment at each change of url or height.
  useEffect(
    () => () => {
      art?.unregister(owner);
      ambient?.unregister(owner);
    },
    [owner, art, ambient],
  );
  return useCallback((offset: number) => art?.setScrollOffset(owner, offset), [art, owner]);
}
