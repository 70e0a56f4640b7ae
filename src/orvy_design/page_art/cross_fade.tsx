import { AnimatePresence, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { curves } from '../../platform/animation/curves.ts';
import { useReducedMotion } from '../../platform/animation/reduced_motion.ts';
import styles from './page_art.module.css';

interface CrossFadeProps {
  /** Another one brings another view. */
  readonly viewKey: string;
  readonly durationMs: number;
  /** Whether the old view stays until the new one covers it. */
  readonly isOver?: boolean;
  readonly children: ReactNode;
}

/** Fades from one view that fills the box to the next. */
export function CrossFade({ viewKey, durationMs, isOver = false, children }: CrossFadeProps) {
  const duration = useReducedMotion() ? 0 : durationMs / 1000;
  const transition = { duration, ease: isOver ? 'linear' : curves.easeOut } as const;
  return (
    <AnimatePresence initial={false}>
      <motion.div
        key={viewKey}
        className={styles.fill}
        initial={{ opacity: 0 }}
        animate={{ opacity: 1, transition }}
        // As an array it takes its time even though nothing changes.
        exit={{ opacity: isOver ? [1, 1] : 0, transition }}
      >
        {children}
      </motion.div>
    </AnimatePresence>
  );
}
