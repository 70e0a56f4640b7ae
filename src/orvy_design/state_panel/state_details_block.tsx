/*
 * Shows a labelled toggle above preformatted text; whether it is open is kept here alone, so it
 * begins closed on each mount.
 */
import expand from '@material-symbols/svg-400/rounded/keyboard_arrow_down.svg';
import collapse from '@material-symbols/svg-400/rounded/keyboard_arrow_up.svg';
import { useState } from 'react';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { Icon } from '../icons/icon.tsx';
import styles from './state_details_block.module.css';

/** Technical details below a button that opens and closes them. */
export function StateDetailsBlock(props: {
  details: string;
  label: string;
  /**
   * The state panel passes false for a page only.
   */
  isStartAligned: boolean;
}) {
  const [isExpanded, setIsExpanded] = useState(false);
  // The text is rendered even while closed, which gives the styles something to unfold; `inert`
  // then keeps focus, clicks and screen readers out of it.
  return (
    <div className={styles.block} data-start-aligned={props.isStartAligned}>
      <TvTappable label="state:details" borderRadius={10} onTap={() => setIsExpanded(!isExpanded)}>
        <span className={styles.toggle}>
          {props.label}
          <Icon image={isExpanded ? collapse : expand} size={16} />
        </span>
      </TvTappable>
      <div className={styles.room} data-expanded={isExpanded} inert={!isExpanded}>
        <div className={styles.clip}>
          <pre className={styles.details}>{props.details}</pre>
        </div>
      </div>
    </div>
  );
}
