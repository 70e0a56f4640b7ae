import type { ReactNode } from 'react';
import styles from './tap_area.module.css';

export interface TapAreaProps {
  readonly children: ReactNode;
  readonly onTap?: () => void;
  readonly autofocus?: boolean;
  readonly borderRadius: number;
  readonly label?: string;
}

/** What stands in for a focusable where there is no remote: it lights up under the finger. */
export function TapArea({ children, onTap, autofocus, borderRadius, label }: TapAreaProps) {
  return (
    <button
      type="button"
      autoFocus={autofocus}
      className={styles.area}
      data-focus-id={label}
      disabled={!onTap}
      onClick={onTap}
      style={{ borderRadius }}
    >
      {children}
    </button>
  );
}
