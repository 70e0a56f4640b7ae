import type { ReactNode } from 'react';
import styles from './panels.module.css';

/** Keeps what the page says off the edges of a phone. */
export function StatusRoom({ children }: { children: ReactNode }) {
  return <div className={styles.status}>{children}</div>;
}
