import styles from './dark_cover.module.css';

/** Lies over what has just come, and lets it fade in from the dark. */
export function DarkCover() {
  return <div className={styles.cover} />;
}
