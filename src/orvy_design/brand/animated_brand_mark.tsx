/*
 * Draws the mark and moves its eye with a keyframe animation. Where that animation stands comes
 * from one of two sources: a start time from the surrounding `LoaderStartScope`, or else the
 * shared `loaderFrameClock`, which can hold it at a given time.
 */
import { useContext, useLayoutEffect, useRef } from 'react';
import { playInStep } from '../motion/play_in_step.ts';
import styles from './animated_brand_mark.module.css';
import { loaderFrameClock } from './loader_frame_clock.ts';
import { LoaderStartScope } from './loader_start.ts';

const WIDTH = 54;
const HEIGHT = 50;
const PERIOD_MS = 1700;

/** The eye's way around the mark: it looks down, left, up and right. */
const glances = [
  glance(0, 0, 0, 1),
  glance(0.22, 0, 12, 0.9),
  glance(0.48, -11, 12, 1),
  glance(0.74, -11, 0, 0.9),
  glance(1, 0, 0, 1),
];

/** The brand mark with a wandering eye. Fills its box. */
export function AnimatedBrandMark(props: { primary: string; secondary: string }) {
  const eye = useRef<SVGSVGElement>(null);
  const ownStart = useContext(LoaderStartScope);
  useLayoutEffect(() => {
    const animation = playInStep(eye.current!, glances, PERIOD_MS);
    // Compared with undefined because 0 is a start time too. With a start of its own, the mark
    // does not listen to the clock.
    if (ownStart !== undefined) {
      animation.startTime = ownStart;
      return () => animation.cancel();
    }
    const follow = (heldTimeMs: number | undefined) => {
      if (heldTimeMs === undefined) {
        // Start 0 on the document's timeline gives all marks without a held time the same phase,
        // whenever they were mounted. Setting it also sets a paused animation going again.
        animation.startTime = 0;
      } else {
        // Paused first, or the time set next would run on.
        animation.pause();
        animation.currentTime = heldTimeMs;
      }
    };
    // The clock reports only later changes, so its present value is applied by hand.
    follow(loaderFrameClock.get());
    const stopFollowing = loaderFrameClock.on('change', follow);
    return () => {
      stopFollowing();
      animation.cancel();
    };
  }, [ownStart]);

  const viewBox = `0 0 ${WIDTH} ${HEIGHT}`;
  return (
    <div className={styles.mark} aria-hidden>
      <svg viewBox={viewBox}>
        <rect width={53.2} height={50} rx={21} fill={props.primary} />
      </svg>
      {/* A picture of its own, so that moving it repaints nothing. */}
      <svg ref={eye} className={styles.eye} viewBox={viewBox}>
        <rect x={20.2} y={7} width={24.472} height={23} rx={11.5} fill={props.secondary} />
      </svg>
    </div>
  );
}

/**
 * Shares of the drawing's size keep the way right at any scale: -11 of 54 is about -20.4%, and 12
 * of 50 is 24%. The shift stands before the scale, so a smaller eye still goes the full way.
 */
function glance(offset: number, x: number, y: number, scale: number): Keyframe {
  const way = `${(x / WIDTH) * 100}%, ${(y / HEIGHT) * 100}%`;
  return { offset, transform: `translate(${way}) scale(${scale})` };
}
