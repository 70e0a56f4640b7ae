import styles from './labelled_name.module.css';

interface LabelledNameProps {
  /** With what parts them: "20:00–21:30 · ". */
  readonly label: string;
  readonly name?: string | undefined;
  readonly className?: string;
}

/** One line: a name behind a time or a word. In a box of its own it's cut at its end, whichever way it runs. */
export function LabelledName({ label, name, className = '' }: LabelledNameProps) {
  return (
    <div className={`${styles.line} ${className}`}>
      {label && <span className={styles.label}>{label}</span>}
      <span className={styles.name}>{name}</span>
    </div>
  );
}
