import styles from './artwork.module.css';

/** Stands where a picture can't be shown. */
export function ArtworkFallback() {
  return <div className={styles.fallback} />;
}
