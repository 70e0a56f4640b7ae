import styles from './hero.module.css';

/** Darkens a picture on the left and at its foot, so that what stands there can be read. */
export function HeroScrim() {
  return <div className={styles.scrim} />;
}
