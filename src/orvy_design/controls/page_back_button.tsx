/*
 * Wraps a native button with an arrow in a tooltip. The label serves both as the tooltip's text
 * and as the accessible name, since the arrow has no text.
 */
import backArrow from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { Icon } from '../icons/icon.tsx';
import styles from './page_back_button.module.css';
import { Tooltip } from './tooltip.tsx';

interface PageBackButtonProps {
  /** The button is disabled without it. */
  readonly onPressed?: (() => void) | undefined;
  readonly label: string;
}

export function PageBackButton({ onPressed, label }: PageBackButtonProps) {
  // Natively disabled without a handler, so it then takes neither clicks nor focus.
  return (
    <Tooltip text={label}>
      <button
        type="button"
        className={styles.button}
        aria-label={label}
        disabled={!onPressed}
        onClick={onPressed}
      >
        <Icon image={backArrow} size={20} className={styles.arrow} />
      </button>
    </Tooltip>
  );
}
