import { AnimatePresence, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { curves } from '../../platform/animation/curves.ts';
import { motionAwareDuration } from './motion_aware_duration.ts';

interface SlideSwitchProps {
  /** Another one brings another view. */
  readonly viewKey: string;
  readonly durationMs: number;
  /** How far each comes in from, as a share of its width. */
  readonly way: `${number}%`;
  /** Has them lie on each other. */
  readonly className: string | undefined;
  readonly children: ReactNode;
}

/** Views that take turns: one slides in as the other fades away. */
export function SlideSwitch({ viewKey, durationMs, way, className, children }: SlideSwitchProps) {
  const gone = { opacity: 0, x: way };
  const duration = motionAwareDuration(durationMs) / 1000;
  return (
    <AnimatePresence initial={false}>
      <motion.div
        key={viewKey}
        className={className}
        initial={gone}
        animate={{ opacity: 1, x: 0, transition: { duration, ease: curves.standard } }}
        exit={{ ...gone, transition: { duration, ease: curves.exit } }}
      >
        {children}
      </motion.div>
    </AnimatePresence>
  );
}
