/*
 * Renders a settings row that acts as a single switch: a tap hands `onChanged` the opposite of
 * `value`. Nothing is stored here, so the switch stays put until the parent passes the new value
 * down.
 */
import type { ReactNode } from 'react';
import { Switch } from '../controls/switch.tsx';
import styles from './rows.module.css';
import { SettingsRow, type SettingsRowProps } from './settings_row.tsx';

/**
 * The component sets these itself, after spreading the other props, so the row's role and state
 * can't disagree with `value`.
 */
interface ToggleRowProps extends Omit<
  SettingsRowProps,
  'trailing' | 'hasChevron' | 'onTap' | 'role' | 'isChecked'
> {
  readonly value: boolean;
  readonly onChanged: (value: boolean) => void;
  /** Stands after the switch. */
  readonly extra?: ReactNode;
}

/** A setting that is on or off. */
export function ToggleRow({ value, onChanged, extra, ...row }: ToggleRowProps) {
  const trailing = (
    <span className={styles.trailing}>
      <Switch isOn={value} />
      {extra}
    </span>
  );
  return (
    <SettingsRow
      {...row}
      role="switch"
      isChecked={value}
      trailing={trailing}
      onTap={() => onChanged(!value)}
    />
  );
}
