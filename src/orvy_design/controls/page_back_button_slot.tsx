import type { ReactNode } from 'react';
import styles from './page_back_button_slot.module.css';

/** Lies over a page and puts its back button where all pages of a desktop have it. */
export function PageBackButtonSlot(props: { children: ReactNode }) {
  return (
    <div className={styles.slot}>
      <div className={styles.button}>{props.children}</div>
    </div>
  );
}
