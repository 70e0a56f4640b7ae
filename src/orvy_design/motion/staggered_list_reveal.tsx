/*
 * Picks one of two ways for a list item to appear: along with the page's entrance, or through a
 * CSS class with its own delay once that entrance is over. Without a `RevealAnimationScope` around
 * it the item is simply there.
 */
import { type CSSProperties, type ReactNode, useContext, useState } from 'react';
import styles from './staggered_list_reveal.module.css';
import { RevealAnimationScope, StaggeredReveal } from './staggered_reveal.tsx';

const SLIDE = 18;
const LATE_STEP_MS = 60;
const MAX_LATE_STEPS = 8;

/** An item of a list that appears with the page, or by itself when it comes later. */
export function StaggeredListReveal({ index, children }: { index: number; children: ReactNode }) {
  const animation = useContext(RevealAnimationScope);
  // Decided once, on the first render: an item that came in with the page must not change to the
  // late way when the entrance completes.
  const [isLate] = useState(() => animation?.status === 'completed');
  const place = Math.max(index, 0);
  if (!animation) return children;
  if (isLate) {
    // Place 3 waits 180 ms; from place 8 on the wait stays at 480 ms.
    const delay = `${LATE_STEP_MS * Math.min(place, MAX_LATE_STEPS)}ms`;
    return (
      <div className={styles.late} style={{ '--delay': delay } as CSSProperties}>
        {children}
      </div>
    );
  }
  // Place 5 runs from 0.4 to 0.85. From place 9 on the start stays at 0.7, and `Reveal` cuts the
  // end to 1.
  return (
    <StaggeredReveal start={Math.min(0.08 * place, 0.7)} length={0.45} slide={SLIDE}>
      {children}
    </StaggeredReveal>
  );
}
