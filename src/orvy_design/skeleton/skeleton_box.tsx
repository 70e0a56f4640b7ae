import { useLayoutEffect, useRef } from 'react';
import { useReducedMotion } from '../../platform/animation/reduced_motion.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { playInStep } from '../motion/play_in_step.ts';
import styles from './skeleton_box.module.css';

const PERIOD_MS = 1800;

/** Shares of the light's own width: from before the screen's left edge to behind its right one. */
const sweep = [{ transform: 'translateX(-120%)' }, { transform: 'translateX(237%)' }];

interface SkeletonBoxProps {
  /** The box fills the place it is given where a side is left out. */
  readonly width?: number;
  readonly height?: number;
  readonly cornerRadius?: number;
  readonly shape?: 'rectangle' | 'circle';
}

/** Stands for something that is still loading. One light sweeps over all of them together. */
export function SkeletonBox(props: SkeletonBoxProps) {
  const { width, height, cornerRadius = 0, shape = 'rectangle' } = props;
  const isTvLayout = useIsTvLayout();
  const isAnimated = !useReducedMotion() && !isTvLayout;
  return (
    <div
      className={styles.skeleton}
      data-animated={isAnimated ? '' : undefined}
      style={{ width, height, borderRadius: shape === 'circle' ? '50%' : cornerRadius }}
      aria-hidden
    >
      {isAnimated && <Light />}
    </div>
  );
}

function Light() {
  const light = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = light.current!;
    const box = element.parentElement!;
    const place = () => {
      element.style.setProperty('--screen-left', String(box.getBoundingClientRect().left));
    };
    const sizes = new ResizeObserver(place);
    sizes.observe(box);
    sizes.observe(document.documentElement);
    // A page has a hundred of them, of which a few are seen.
    let animation: Animation | undefined;
    const sight = new IntersectionObserver((entries) => {
      animation?.cancel();
      const isSeen = entries.at(-1)?.isIntersecting;
      animation = isSeen ? playInStep(element, sweep, PERIOD_MS) : undefined;
    });
    sight.observe(box);
    return () => {
      sizes.disconnect();
      sight.disconnect();
      animation?.cancel();
    };
  }, []);
  return <div ref={light} className={styles.light} />;
}
