import styles from './slim_progress_bar.module.css';

/** How much of a whole is done, from 0 to 1. */
export function SlimProgressBar({ value }: { value: number }) {
  const share = Math.min(Math.max(value, 0), 1) || 0;
  return (
    <div className={styles.bar} role="progressbar" aria-valuenow={Math.round(share * 100)}>
      <div className={styles.done} style={{ width: `${share * 100}%` }} />
    </div>
  );
}
