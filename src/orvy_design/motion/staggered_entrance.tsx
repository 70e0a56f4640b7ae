import { useTransform } from 'motion/react';
import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';
import { cubic, interval, linear } from '../../platform/animation/curves.ts';
import { curves } from '../../platform/animation/curves.ts';
import { useCurved } from '../../platform/animation/use_animation.ts';

const SLIDE = 18;

const standard = cubic(...curves.standard);

/** The entrance of the page, which its parts follow one after the other. */
export const RevealAnimationScope = createContext<ReadableAnimation | undefined>(undefined);

interface StaggeredEntranceProps {
  /** Position in the list: later ones come later. */
  readonly index: number;
  /** Whether it rises while it appears. */
  readonly slides?: boolean;
  readonly children: ReactNode;
}

export function StaggeredEntrance(props: StaggeredEntranceProps) {
  const animation = useContext(RevealAnimationScope);
  return animation ? <Entrance {...props} animation={animation} /> : props.children;
}

function Entrance(props: StaggeredEntranceProps & { animation: ReadableAnimation }) {
  const { animation, index, slides = true, children } = props;
  const curve = useMemo(() => {
    const start = Math.min(0.1 * index, 1);
    return interval(start, Math.min(start + 0.5, 1), standard);
  }, [index]);
  const opacity = useCurved(animation, curve, linear);
  const y = useTransform(opacity, (value) => (slides ? (1 - value) * SLIDE : 0));
  return <AnimatedBox style={{ opacity, y }}>{children}</AnimatedBox>;
}
