/*
 * Draws a circle, with a check mark inside when selected; the stylesheet reads both flags from
 * data attributes.
 */
import check from '@material-symbols/svg-400/rounded/check-fill.svg';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './selection_circle.module.css';

/** Whether something is chosen. */
export function SelectionCircle(props: { isSelected: boolean; isEnabled?: boolean }) {
  const { isSelected, isEnabled = true } = props;
  // The check is 8 pixels smaller than the circle: 18 in 26 on a TV, 12 in 20 elsewhere.
  const size = useIsTvLayout() ? 26 : 20;
  return (
    <span
      className={styles.circle}
      data-selected={isSelected}
      data-enabled={isEnabled}
      style={{ width: size, height: size }}
    >
      {isSelected && <Icon image={check} size={size - 8} />}
    </span>
  );
}
