/*
 * Four public buttons differ only in the look they pass to one shared Button, which picks the
 * matching style class. Other native button props pass through to the element.
 */
import type { ComponentProps } from 'react';
import { Icon } from '../icons/icon.tsx';
import { ProgressCircle } from '../progress/progress_circle.tsx';
import styles from './button.module.css';
import { useButtonFocus } from './use_button_focus.ts';

const ICON_SIZE = 18;

type ButtonLook = 'filled' | 'raised' | 'outlined' | 'text';

interface ButtonProps extends Omit<ComponentProps<'button'>, 'onClick' | 'disabled'> {
  /** Stands before the label. */
  readonly icon?: string;
  /** A button without it is disabled. */
  readonly onPressed?: (() => void) | undefined;
  /** Still at work on the last press: it turns, takes no other, and keeps the focus. */
  readonly isBusy?: boolean;
}

/** The main thing to do. */
export function FilledButton(props: ButtonProps) {
  return <Button {...props} look="filled" />;
}

export function RaisedButton(props: ButtonProps) {
  return <Button {...props} look="raised" />;
}

export function OutlinedButton(props: ButtonProps) {
  return <Button {...props} look="outlined" />;
}

export function TextButton(props: ButtonProps) {
  return <Button {...props} look="text" />;
}

function Button(props: ButtonProps & { look: ButtonLook }) {
  const { look, icon, onPressed, isBusy = false, className = '', children, ...others } = props;
  // A paused button is marked with aria-disabled and loses its click handler, but not its native
  // disabled state, which would drop the focus. Only a missing onPressed disables it natively.
  const isPaused = isBusy || others['aria-disabled'] === true;
  // Order matters: the caller's props may replace the type and the focus props, but not the class,
  // disabled state and click handler set after them.
  return (
    <button
      type="button"
      {...useButtonFocus()}
      {...others}
      className={`${styles.button} ${styles[look]} ${className}`}
      aria-disabled={isPaused}
      disabled={!onPressed}
      onClick={isPaused ? undefined : onPressed}
    >
      {isBusy ? (
        <ProgressCircle size={ICON_SIZE} />
      ) : (
        icon && <Icon image={icon} size={ICON_SIZE} />
      )}
      {children}
    </button>
  );
}
