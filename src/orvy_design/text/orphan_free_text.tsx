import { avoidOrphan } from './avoid_orphan.ts';
import styles from './fitted_text.module.css';
import { useTextFit } from './use_text_fit.ts';

/** A paragraph that leaves no word alone on its last line. */
export function OrphanFreeText(props: { text: string; className?: string }) {
  const { text, className = '' } = props;
  const [ruler, inset = 0] = useTextFit(text, avoidOrphan, className);
  return (
    <div className={`${styles.fitted} ${className}`}>
      <span ref={ruler} className={styles.ruler} />
      {/* A margin, since a smaller width could make a box that fits its content smaller, too. */}
      <span className={styles.paragraph} style={{ marginInlineEnd: inset }}>
        {text}
      </span>
    </div>
  );
}
