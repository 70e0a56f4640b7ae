/*
 * Draws one snack bar and decides when it should close, while its parent owns the list it stands
 * in. Closing takes two steps: the timer or the action calls onClose, the parent then sets
 * isLeaving, and the end of the next animation calls onGone. An animation that ends before that is
 * ignored.
 */
import { useEffect, useEffectEvent } from 'react';
import { TextButton } from '../controls/button.tsx';
import styles from './snack_bar.module.css';
import type { SnackBarContent } from './use_app_snack_bar.ts';

const SHOWN_MS = 4000;
const SHOWN_WITH_ACTION_MS = 6000;

interface SnackBarProps extends SnackBarContent {
  /** What a bar covers of the screen's foot, in logical pixels. */
  readonly bottomInset: number;
  readonly isLeaving: boolean;
  readonly onClose: () => void;
  /** It has left and can't be seen any more. */
  readonly onGone: () => void;
}

export function SnackBar(props: SnackBarProps) {
  const { message, actionLabel, onAction, bottomInset, isLeaving, onClose, onGone } = props;
  const hasAction = actionLabel !== undefined;
  // Calls the newest onClose without being a dependency, so a parent that passes a new function on
  // each render doesn't restart the timer.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(() => close(), hasAction ? SHOWN_WITH_ACTION_MS : SHOWN_MS);
    return () => clearTimeout(timer);
  }, [hasAction]);
  const act = () => {
    onAction?.();
    onClose();
  };
  return (
    <div
      role="status"
      className={styles.bar}
      data-leaving={isLeaving}
      inert={isLeaving}
      style={{ marginBottom: bottomInset }}
      onAnimationEnd={isLeaving ? onGone : undefined}
    >
      <p>{message}</p>
      {hasAction && (
        <TextButton className={styles.action} onPressed={act}>
          {actionLabel}
        </TextButton>
      )}
    </div>
  );
}
