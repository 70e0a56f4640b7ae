import { cutMiddle } from './cut_middle.ts';
import styles from './fitted_text.module.css';
import { useTextFit } from './use_text_fit.ts';

/** One line that keeps the start and the end of a text that is too long. */
export function TruncatedFitText(props: { text: string; className?: string }) {
  const { text, className = '' } = props;
  const [ruler, cut] = useTextFit(text, cutMiddle, className);
  return (
    <div className={`${styles.fitted} ${className}`}>
      <span ref={ruler} className={styles.ruler} />
      <span className={cut ? styles.whole : styles.oneLine}>{text}</span>
      {cut && (
        <span aria-hidden className={styles.oneLine}>
          {cut}
        </span>
      )}
    </div>
  );
}
