import type { ReactNode } from 'react';
import styles from './tap_area.module.css';

/** What a screen reader says of an element besides its text; a plain button when left out. */
export interface CheckableProps {
  readonly role?: 'switch' | 'radio' | 'checkbox';
  readonly isChecked?: boolean;
  /** Its name, when that isn't written inside it. */
  readonly spokenName?: string;
}

export interface TapAreaProps extends CheckableProps {
  readonly children: ReactNode;
  readonly onTap?: () => void;
  readonly autofocus?: boolean;
  readonly borderRadius: number;
  readonly label?: string;
}

/** What stands in for a focusable where there is no remote: it lights up under the finger. */
export function TapArea(props: TapAreaProps) {
  const { children, onTap, autofocus, borderRadius, label, role, isChecked, spokenName } = props;
  return (
    <button
      type="button"
      role={role}
      aria-checked={isChecked}
      aria-label={spokenName}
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
