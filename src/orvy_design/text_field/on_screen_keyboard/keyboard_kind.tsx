/*
 * Describes how the keyboard's layer appears: its name, its duration and a transition that slides
 * it up along an eased curve.
 */
import { useTransform } from 'motion/react';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../../platform/navigator/page.ts';

const standard = cubic(...curves.standard);

/** The keyboard comes up from the foot of the screen. */
export const keyboardKind: PageKind = { name: 'keyboard', durationMs: 180, transition: SlideUp };

function SlideUp({ animation, children }: TransitionProps) {
  const progress = useCurved(animation, standard);
  // Percentages refer to the box's own height: progress 0 gives 100%, wholly below its place, 0.25
  // gives 75%, and 1 gives 0%.
  const y = useTransform(progress, (value) => `${100 * (1 - value)}%`);
  return <AnimatedBox style={{ y }}>{children}</AnimatedBox>;
}
