import type { CSSProperties } from 'react';
import { Icon } from '../icons/icon.tsx';
import styles from './rows.module.css';

const ICON_SHARE = 0.52;

/** An icon on a small tile, at the start of a row. */
export function IconBadge(props: { icon: string; size: number; isAccent?: boolean }) {
  const { icon, size, isAccent = false } = props;
  return (
    <span
      className={styles.badge}
      data-accent={isAccent}
      style={{ '--size': `${size}px` } as CSSProperties}
    >
      <Icon image={icon} size={ICON_SHARE * size} />
    </span>
  );
}
