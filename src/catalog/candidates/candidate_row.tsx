/*
 * Draws a stream in two lines, the title with its size above and the subtitle below, from texts
 * that are passed in ready to show. With a warning, the second line becomes an icon and one text
 * such as "warning · subtitle".
 */
import warningIcon from '@material-symbols/svg-400/rounded/warning-fill.svg';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { TruncatedFitText } from '../../orvy_design/text/truncated_fit_text.tsx';
import styles from './candidate_row.module.css';

interface CandidateRowProps {
  readonly title: string;
  readonly subtitle: string;
  /**
   * Undefined or empty leaves the element out, so an unknown size takes no place.
   */
  readonly sizeText?: string;
  /** Stands before the subtitle. */
  readonly warningText?: string;
  /**
   * Ends up only in the data-highlighted attribute of the row.
   */
  readonly isHighlighted?: boolean;
}

/** A stream as a list shows it. */
export function CandidateRow(props: CandidateRowProps) {
  const { title, subtitle, sizeText, warningText, isHighlighted = false } = props;
  return (
    <div className={styles.row} data-highlighted={isHighlighted}>
      <div className={styles.first}>
        <TruncatedFitText text={title} className={styles.title} />
        {sizeText && <span className={styles.size}>{sizeText}</span>}
      </div>
      {warningText ? (
        <p className={styles.warning}>
          <Icon image={warningIcon} size={13} />
          <span>{`${warningText} · ${subtitle}`}</span>
        </p>
      ) : (
        <p className={styles.subtitle}>{subtitle}</p>
      )}
    </div>
  );
}
