/*
 * Draws one page's backdrop art and keeps it in step with the page. The item listens to the page's
 * animation, its own late fade, the cover's animation and the scroll offset; on a change
 * `backdropLookAt` works out the look, which goes straight into the frame's style. Such a redraw
 * needs no React render, and the stylesheet gets extent and zoom as custom properties.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';
import { useAnimationController } from '../../platform/animation/use_animation.ts';
import { motionAwareDuration } from '../motion/motion_aware_duration.ts';
import type { BackdropArt } from './backdrop_art.tsx';
import type { BackdropArtEntry } from './backdrop_art_registry.ts';
import { backdropLookAt } from './backdrop_look.ts';
import { CrossFade } from './cross_fade.tsx';
import styles from './page_art.module.css';

const FADE_MS = 560;

interface TvBackdropArtItemProps {
  readonly entry: BackdropArtEntry;
  readonly art: BackdropArt;
  readonly isKeyChanged: boolean;
  readonly startExtent: number | undefined;
  /** The way of a page without art that comes over it. */
  readonly cover: ReadableAnimation | undefined;
}

/** The art of one page, which follows the page's way in and out and its scrolling. */
export function TvBackdropArtItem(props: TvBackdropArtItemProps) {
  const { entry, art, cover } = props;
  const frame = useRef<HTMLDivElement>(null);
  const fadeIn = useFadeIn(entry);

  // Without a dependency list this runs after every render, so `draw` never keeps old props; the
  // cleanup removes the previous listeners first.
  useLayoutEffect(() => {
    const { pageAnimation, scrollOffset } = entry;
    const draw = () => {
      const status = pageAnimation?.status;
      const look = backdropLookAt(
        {
          page: pageAnimation?.value.get() ?? 1,
          isPageLeaving: status === 'reverse' || status === 'dismissed',
          fadeIn: fadeIn.value.get(),
          cover: cover?.value.get() ?? 0,
        },
        { ...props, extent: art.extent },
      );
      const { style } = frame.current!;
      style.opacity = String(look.opacity);
      // The frame moves against the scrolling: an offset of 120 gives `0 -120px`.
      style.translate = `0 ${-scrollOffset.get()}px`;
      style.setProperty('--extent', `${look.extent}px`);
      style.setProperty('--zoom', look.scale === 1 ? 'none' : String(look.scale));
    };
    const values = [pageAnimation?.value, fadeIn.value, cover?.value, scrollOffset];
    const stops = values.map((value) => value?.on('change', draw));
    // The listeners only hear of later changes, so the present values are drawn here, before the
    // browser paints.
    draw();
    return () => {
      for (const stop of stops) stop?.();
    };
  });

  return (
    <div ref={frame} className={styles.frame}>
      <div className={styles.window}>
        <div className={`${styles.art} ${styles.zoomed}`}>
          <CrossFade viewKey={art.key} durationMs={FADE_MS} ease="linear">
            {art.view}
          </CrossFade>
        </div>
      </div>
    </div>
  );
}

/** Art that came late fades in by itself. */
function useFadeIn(entry: BackdropArtEntry) {
  const times = { durationMs: motionAwareDuration(FADE_MS) };
  // Starts at 0 for an initial entry; otherwise at 1, where the effect below finds nothing left to
  // play.
  const fadeIn = useAnimationController(times, entry.isInitial ? 0 : 1);
  useEffect(() => {
    entry.markShown();
    if (fadeIn.value.get() < 1) fadeIn.forward();
  }, [entry, fadeIn]);
  return fadeIn;
}
