import styles from './rail_title.module.css';

/** The title above a row of cards on a phone. */
export function RailTitle({ title }: { title: string }) {
  return <h2 className={styles.title}>{title}</h2>;
}
