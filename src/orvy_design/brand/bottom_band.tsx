import styles from './covers.module.css';

/** Hides what scrolls behind the bottom bar of a phone; `height` is how much the bar covers. */
export function BottomBand({ height }: { height: number }) {
  return height > 0 && <div className={styles.bottomBand} style={{ height }} aria-hidden />;
}
