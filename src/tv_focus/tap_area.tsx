import type { ReactNode } from 'react';
import { usePress } from './keys/use_press.ts';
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
  readonly onLongPress?: () => void;
  readonly autofocus?: boolean;
  readonly borderRadius: number;
  readonly label?: string;
}

/** What stands in for a focusable where there is no remote: it lights up under the finger. */
export function TapArea(props: TapAreaProps) {
  const { children, onTap, onLongPress, autofocus, borderRadius, label } = props;
  const { role, isChecked, spokenName } = props;
  const press = usePress({ onSelect: onTap, onLongPress });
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
      {...(onLongPress ? press : { onClick: onTap })}
      style={{ borderRadius }}
    >
      {children}
    </button>
  );
}
