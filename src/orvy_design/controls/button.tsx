import type { ComponentProps } from 'react';
import { Icon } from '../icons/icon.tsx';
import styles from './button.module.css';

const ICON_SIZE = 18;

type ButtonLook = 'filled' | 'raised' | 'outlined' | 'text';

interface ButtonProps extends Omit<ComponentProps<'button'>, 'onClick' | 'disabled'> {
  /** Stands before the label. */
  readonly icon?: string;
  /** A button without it is disabled. */
  readonly onPressed?: (() => void) | undefined;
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
  const { look, icon, onPressed, className = '', children, ...others } = props;
  return (
    <button
      type="button"
      {...others}
      className={`${styles.button} ${styles[look]} ${className}`}
      disabled={!onPressed}
      onClick={onPressed}
    >
      {icon && <Icon image={icon} size={ICON_SIZE} />}
      {children}
    </button>
  );
}
