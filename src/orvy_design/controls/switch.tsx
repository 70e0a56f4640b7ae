import styles from './switch.module.css';

/** Shows whether something is on. What it stands on takes the taps, and says it to those who can't see. */
export function Switch({ isOn }: { isOn: boolean }) {
  return <span aria-hidden data-on={isOn} className={styles.switch} />;
}
