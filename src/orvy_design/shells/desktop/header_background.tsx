import type { MotionValue } from 'motion';
import { useTransform } from 'motion/react';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import styles from './header_background.module.css';
import { useWindowDrag } from './use_window_drag.ts';

/** After so much scrolling the header has a ground of its own. */
const FULL_AT_PX = 180;

interface HeaderBackgroundProps {
  /** Whether the page shows art that begins under the header. */
  readonly isScrollAware: boolean;
  readonly scrollOffset: MotionValue<number>;
}

/** Lies behind the header, and moves the window like a title bar. */
export function HeaderBackground({ isScrollAware, scrollOffset }: HeaderBackgroundProps) {
  const frost = useTransform(scrollOffset, (offset) =>
    isScrollAware ? Math.min(Math.max(offset / FULL_AT_PX, 0), 1) : 1,
  );
  const shade = useTransform(frost, (value) => 1 - value);
  return (
    <div className={styles.background} {...useWindowDrag()}>
      <AnimatedBox className={styles.shade} style={{ opacity: shade }} />
      <AnimatedBox className={styles.frost} style={{ opacity: frost }} />
    </div>
  );
}
