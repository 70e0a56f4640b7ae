/*
 * Shows a number below its icon and label, with its digits in groups of three: 1234567 becomes 1
 * 234 567, while 999 stays as it is.
 */
import { Icon } from '../icons/icon.tsx';
import { formatGroupedCount } from './format_grouped_count.ts';
import styles from './rows.module.css';

/** How many there are of something. */
export function CountTile(props: { label: string; icon: string; count: number }) {
  return (
    <div className={styles.tile}>
      <div className={styles.tileHead}>
        <Icon image={props.icon} size={15} />
        <span className={styles.tileLabel}>{props.label}</span>
      </div>
      <div className={styles.count}>{formatGroupedCount(props.count)}</div>
    </div>
  );
}
