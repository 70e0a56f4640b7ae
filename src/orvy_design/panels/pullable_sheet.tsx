import type { ReactNode, UIEvent } from 'react';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import styles from './pullable_sheet.module.css';

/** Pulled down by this share of its height, it closes. */
const CLOSING_SHARE = 0.4;

interface PullableSheetProps {
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** Keeps a sheet at the bottom of the screen, as high as its content; a finger pulls it away. */
export function PullableSheet({ onClose, children }: PullableSheetProps) {
  if (useIsTvLayout()) return children;
  const closeWhenPulledDown = ({ currentTarget, target }: UIEvent) => {
    if (target !== currentTarget) return;
    const height = currentTarget.firstElementChild?.clientHeight ?? 0;
    if (-currentTarget.scrollTop > height * CLOSING_SHARE) onClose();
  };
  return (
    <div className={styles.scroller} onScroll={closeWhenPulledDown}>
      <div className={styles.sheet}>
        <div className={styles.handle} />
        {children}
      </div>
      <div className={styles.room} onClick={() => onClose()} />
    </div>
  );
}
