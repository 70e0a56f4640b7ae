import { useTransform } from 'motion/react';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';
import { cubic, curves, interval, linear } from '../../platform/animation/curves.ts';
import { useCurved } from '../../platform/animation/use_animation.ts';

const standard = cubic(...curves.standard);

/** The entrance of the page, which its parts follow one after the other. */
export const RevealAnimationScope = createContext<ReadableAnimation | undefined>(undefined);

export interface RevealTiming {
  /** Shares of the page's entrance. */
  readonly start: number;
  readonly length: number;
  /** How far it rises while it appears, in logical pixels. */
  readonly slide?: number;
  /** How large it is at first. */
  readonly startScale?: number;
  readonly className?: string;
}

/** A part of a page that appears with it. What comes later is there at once. */
export function StaggeredReveal(props: RevealTiming & { readonly children: ReactNode }) {
  const animation = useContext(RevealAnimationScope);
  const [isLate] = useState(() => !animation || animation.status === 'completed');
  if (isLate || !animation) return <div className={props.className}>{props.children}</div>;
  return <Reveal {...props} animation={animation} />;
}

interface RevealProps extends RevealTiming {
  readonly animation: ReadableAnimation;
  readonly children: ReactNode;
}

export function Reveal(props: RevealProps) {
  const { animation, start, length, slide = 0, startScale = 1, className, children } = props;
  const curve = useMemo(() => {
    const begin = Math.min(start, 1);
    return interval(begin, Math.min(begin + length, 1), standard);
  }, [start, length]);
  const opacity = useCurved(animation, curve, linear);
  const y = useTransform(opacity, (value) => (1 - value) * slide);
  const scale = useTransform(opacity, (value) => startScale + (1 - startScale) * value);
  return (
    <AnimatedBox className={className} style={{ opacity, y, scale }}>
      {children}
    </AnimatedBox>
  );
}
