import styles from './switch.module.css';

/** Shows whether something is on. What it stands on takes the taps. */
export function Switch({ isOn }: { isOn: boolean }) {
  return <span role="switch" aria-checked={isOn} className={styles.switch} />;
}
