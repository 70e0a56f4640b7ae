import { Tooltip } from '../controls/tooltip.tsx';
import { fitTitle } from './fit_title.ts';
import styles from './fitted_text.module.css';
import { useTextFit } from './use_text_fit.ts';

/** A title on at most two lines that ends after a word, never in the middle of one. */
export function SmartTitleText(props: {
  text: string;
  /** Shows the whole text in a tooltip when it had to be shortened. */
  hasTooltip?: boolean;
  className?: string;
}) {
  const { text, hasTooltip = false, className = '' } = props;
  const [ruler, fit] = useTextFit(text, fitTitle, className);
  const lines = fit?.maxLines === 1 ? styles.oneLine : styles.twoLines;
  const isCut = fit && fit.text !== text;
  const title = (
    <div className={`${styles.fitted} ${className}`}>
      <span ref={ruler} className={styles.ruler} />
      <span className={isCut ? styles.whole : lines}>{text}</span>
      {isCut && (
        <span aria-hidden className={lines}>
          {fit.text}
        </span>
      )}
    </div>
  );
  if (!hasTooltip) return title;
  return <Tooltip text={fit ? text : ''}>{title}</Tooltip>;
}
