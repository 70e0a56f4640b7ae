/*
 * Dims and shrinks a desktop page as another one comes to lie over it, and brings it back when
 * that one leaves. It follows the covering page's progress alone, so a kind with an entrance of
 * its own nests that inside.
 */
import { useTransform } from 'motion/react';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { curves } from '../../../platform/animation/curves.ts';
import { cubic } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { TransitionProps } from '../../../platform/navigator/page.ts';
import styles from './page_kinds.module.css';

const standard = cubic(...curves.standard);
const exit = cubic(...curves.exit);

/** A page that steps back into the dark while another covers it. */
export function DesktopCoveredTransition(props: Omit<TransitionProps, 'animation'>) {
  const depth = useCurved(props.covering, standard, exit);
  // Uncovered the page is fully opaque; at a depth of 0.5 it has an opacity of 0.7 and a scale of
  // 0.9825.
  const opacity = useTransform(depth, [0, 1], [1, 0.4]);
  const scale = useTransform(depth, [0, 1], [1, 0.965]);
  return (
    <AnimatedBox className={styles.moving} style={{ opacity, scale }}>
      {props.children}
    </AnimatedBox>
  );
}
