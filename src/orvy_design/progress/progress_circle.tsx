import styles from './progress_circle.module.css';

/** Turns while something small is at work. */
export function ProgressCircle({ size }: { size: number }) {
  return (
    <span role="progressbar" className={styles.circle} style={{ width: size, height: size }} />
  );
}
