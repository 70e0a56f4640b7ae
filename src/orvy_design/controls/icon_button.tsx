import type { ComponentProps } from 'react';
import { Icon } from '../icons/icon.tsx';
import styles from './button.module.css';
import { Tooltip } from './tooltip.tsx';
import { useButtonFocus } from './use_button_focus.ts';

interface IconButtonProps extends Omit<
  ComponentProps<'button'>,
  'onClick' | 'disabled' | 'children'
> {
  readonly icon: string;
  readonly iconSize?: number;
  /** What it does, for the tooltip and for those who can't see the icon. */
  readonly label: string;
  /** A button without it is disabled. */
  readonly onPressed?: (() => void) | undefined;
}

export function IconButton(props: IconButtonProps) {
  const { icon, iconSize, label, onPressed, className = '', ...others } = props;
  return (
    <Tooltip text={label}>
      <button
        type="button"
        aria-label={label}
        {...useButtonFocus()}
        {...others}
        className={`${styles.button} ${styles.icon} ${className}`}
        disabled={!onPressed}
        onClick={onPressed}
      >
        <Icon image={icon} size={iconSize} />
      </button>
    </Tooltip>
  );
}
