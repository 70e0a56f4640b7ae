/*
 * Draws an icon on a round ground and leaves presses, focus and haptics to the surface around it,
 * which also carries the spoken label.
 */
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import styles from './phone.module.css';

interface DetailsIconButtonProps {
  readonly icon: string;
  readonly label: string;
  readonly onTap: () => void;
  /**
   * Left out, no inline colour is set and the stylesheet decides.
   */
  readonly color?: string;
}

/** A round button over a picture. */
export function DetailsIconButton({ icon, label, onTap, color }: DetailsIconButtonProps) {
  return (
    <PressScaleSurface isFocusable cornerRadius={20} label={label} hasHaptics onTap={onTap}>
      <span className={styles.iconButton} style={{ color }}>
        <Icon image={icon} size={22} />
      </span>
    </PressScaleSurface>
  );
}
