import type { ReactNode } from 'react';
import styles from './rows.module.css';

interface RowWithControlsProps {
  /** Takes the room that is left. */
  readonly children: ReactNode;
  /** What stands at its end, each to be pressed by itself. */
  readonly controls: ReactNode;
  readonly hasDivider?: boolean;
}

/** A row to open something, and buttons that do something with it. */
export function RowWithControls({ children, controls, hasDivider }: RowWithControlsProps) {
  return (
    <>
      <div className={styles.withControls}>
        <div className={styles.controlled}>{children}</div>
        {controls}
      </div>
      {hasDivider && <div className={styles.divider} />}
    </>
  );
}
