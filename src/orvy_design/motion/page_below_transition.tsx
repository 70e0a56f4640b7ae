import { useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';
import { cubic, interval } from '../../platform/animation/curves.ts';
import { curves } from '../../platform/animation/curves.ts';
import { useCurved } from '../../platform/animation/use_animation.ts';

const easeIn = cubic(...curves.easeIn);
const sinks = interval(0, 0.35, easeIn);
const returns = interval(0, 0.6, easeIn);

interface PageBelowTransitionProps {
  /** The way of the page that covers this one. */
  readonly covering: ReadableAnimation;
  readonly children: ReactNode;
}

/** A page that sinks away as another covers it, and comes back when that one goes. */
export function PageBelowTransition({ covering, children }: PageBelowTransitionProps) {
  const depth = useCurved(covering, sinks, returns);
  const opacity = useTransform(depth, (value) => 1 - value);
  const y = useTransform(depth, (value) => value * (covering.direction === 'reverse' ? 20 : 28));
  return <AnimatedBox style={{ height: '100%', opacity, y }}>{children}</AnimatedBox>;
}
