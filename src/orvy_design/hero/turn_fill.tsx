import type { CSSProperties } from 'react';
import styles from './turn_fill.module.css';
import { TURN_MS } from './use_rotation.ts';

export type TurnState = 'running' | 'waiting' | 'whole';

/** Fills a dash while its title is shown. Another key begins anew. */
export function TurnFill({ state }: { state: TurnState }) {
  return (
    <span
      className={styles.fill}
      data-state={state}
      style={{ '--turn': `${TURN_MS}ms` } as CSSProperties}
    />
  );
}
