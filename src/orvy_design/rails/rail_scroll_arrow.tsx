import chevronLeft from '@material-symbols/svg-400/rounded/chevron_left.svg';
import chevronRight from '@material-symbols/svg-400/rounded/chevron_right.svg';
import { Tooltip } from '../controls/tooltip.tsx';
import { Icon } from '../icons/icon.tsx';
import styles from './rail_scroll_arrow.module.css';

interface RailScrollArrowProps {
  readonly side: 'left' | 'right';
  readonly label: string;
  readonly canScroll: boolean;
  readonly onTap: () => void;
}

/** Over the end of a row, while the mouse is on the row and there is more on that side. */
export function RailScrollArrow({ side, label, canScroll, onTap }: RailScrollArrowProps) {
  return (
    <div className={`${styles.place} ${styles[side]}`} data-shown={canScroll}>
      <Tooltip text={label}>
        {/* The keyboard scrolls by moving from card to card. */}
        <button
          type="button"
          tabIndex={-1}
          className={styles.arrow}
          aria-label={label}
          onClick={onTap}
        >
          <Icon image={side === 'left' ? chevronLeft : chevronRight} size={36} />
        </button>
      </Tooltip>
    </div>
  );
}
