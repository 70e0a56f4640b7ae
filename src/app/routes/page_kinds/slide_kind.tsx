/*
 * Slides a page in over its full width and pushes it a little aside when the next one covers it.
 * Both movements end up in one horizontal offset, so they can run at the same time.
 */
import { useTransform } from 'motion/react';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { cubic } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../../platform/navigator/page.ts';
import styles from './page_kinds.module.css';

/**
 * The share of its width by which a fully covered page moves left.
 */
const SHIFT_WHEN_COVERED = 0.3;

const slide = cubic(0.645, 0.045, 0.355, 1);

/** Comes in from the right, and gives way to the left a little. */
export const slideKind: PageKind = {
  name: 'slide',
  durationMs: 280,
  reverseDurationMs: 220,
  transition: Slide,
};

function Slide({ animation, covering, children }: TransitionProps) {
  const arrival = useCurved(animation, slide);
  const departure = useCurved(covering, slide);
  // In percent of the page's width: 100 before it arrives, 0 when it is there, and -30 once
  // another covers it completely.
  const x = useTransform([arrival, departure], ([arrived = 0, left = 0]: number[]) => {
    return `${100 * (1 - arrived - SHIFT_WHEN_COVERED * left)}%`;
  });
  return (
    <AnimatedBox className={styles.moving} style={{ x }}>
      {children}
    </AnimatedBox>
  );
}
