import { cutMiddle } from './cut_middle.ts';
import styles from './fitted_text.module.css';
import { useTextFit } from './use_text_fit.ts';

/** One line that keeps the start and the end of a text that is too long. */
export function TruncatedFitText(props: { text: string; className?: string }) {
  const { text, className = '' } = props;
  const [ruler, fit = text] = useTextFit(text, cutMiddle, className);
  const isCut = fit !== text;
  return (
    <div className={`${styles.fitted} ${className}`}>
      <span ref={ruler} className={styles.ruler} />
      <span className={isCut ? styles.whole : styles.oneLine}>{text}</span>
      {isCut && (
        <span aria-hidden className={styles.oneLine}>
          {fit}
        </span>
      )}
    </div>
  );
}
