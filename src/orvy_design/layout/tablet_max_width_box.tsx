import type { ReactNode } from 'react';
import styles from './tablet_max_width_box.module.css';

interface TabletMaxWidthBoxProps {
  readonly alignment?: 'start' | 'center' | 'end';
  readonly children: ReactNode;
}

/** Keeps lines readable on screens that are wider than a phone. */
export function TabletMaxWidthBox({ alignment = 'center', children }: TabletMaxWidthBoxProps) {
  return (
    <div className={styles.box} style={{ justifyContent: alignment }}>
      <div>{children}</div>
    </div>
  );
}
