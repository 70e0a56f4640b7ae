import { AnimatePresence, type Easing, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { useReducedMotion } from '../../platform/animation/reduced_motion.ts';
import styles from './page_art.module.css';

interface CrossFadeProps {
  /** Another one brings another view. */
  readonly viewKey: string;
  readonly durationMs: number;
  readonly ease: Easing;
  /** Fills the box, and lets nothing through. */
  readonly children: ReactNode;
}

/** Fades each new view in over the old one, which stays until it is covered. */
export function CrossFade({ viewKey, durationMs, ease, children }: CrossFadeProps) {
  const transition = { duration: useReducedMotion() ? 0 : durationMs / 1000, ease };
  return (
    <AnimatePresence initial={false}>
      <motion.div
        key={viewKey}
        className={styles.fill}
        initial={{ opacity: 0 }}
        animate={{ opacity: 1 }}
        // It would be gone at once if nothing of it changed.
        exit={{ opacity: 0.99 }}
        transition={transition}
      >
        {children}
      </motion.div>
    </AnimatePresence>
  );
}
