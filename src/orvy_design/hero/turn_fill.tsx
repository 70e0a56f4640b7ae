import type { CSSProperties } from 'react';
import styles from './turn_fill.module.css';
import { TURN_MS } from './use_rotation.ts';

/** Fills a dash while its title is shown. Another key begins anew. */
export function TurnFill({ isRunning }: { isRunning: boolean }) {
  return (
    <span
      className={styles.fill}
      data-running={isRunning}
      style={{ '--turn': `${TURN_MS}ms` } as CSSProperties}
    />
  );
}
