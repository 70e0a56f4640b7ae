import type { ReactNode } from 'react';
import styles from './panels.module.css';

/** The card on which a form lies. */
export function RaisedFormCard({ children }: { children: ReactNode }) {
  return <div className={styles.formCard}>{children}</div>;
}
