/*
 * Draws one round button for the touch controls, with an icon or a spinner in its disc. The disc
 * is built first and then wrapped in one of two ways: plainly when there is no handler, or in a
 * tooltip and a surface that takes presses and focus when there is one.
 */
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { Tooltip } from '../../../orvy_design/controls/tooltip.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import styles from './player_control_button.module.css';

/**
 * Shares of the diameter: at the default size of 42 the icon measures about 20 pixels (42 * 0.48)
 * and the spinner about 19 (42 * 0.46).
 */
const ICON_SHARE = 0.48;
const SPINNER_SHARE = 0.46;

interface PlayerControlButtonProps {
  readonly icon: string;
  readonly label: string;
  /** A button without it is disabled. */
  readonly onPressed?: (() => void) | undefined;
  /** Across, in logical pixels. */
  readonly size?: number;
  readonly isActive?: boolean;
  /**
   * Only swaps the icon for the spinner. To block presses as well, the caller must leave out
   * onPressed.
   */
  readonly isBusy?: boolean;
  readonly testId?: string;
}

/** A round button over the picture, for a finger or the mouse. */
export function PlayerControlButton(props: PlayerControlButtonProps) {
  const { icon, label, onPressed, size = 42, isActive = false, isBusy = false, testId } = props;
  const disc = (
    <span
      className={styles.disc}
      data-active={isActive}
      data-disabled={!onPressed}
      style={{ width: size, height: size }}
    >
      {isBusy ? (
        <ProgressCircle size={size * SPINNER_SHARE} color="#fff" />
      ) : (
        <Icon image={icon} size={size * ICON_SHARE} />
      )}
    </span>
  );
  // The disabled form keeps role, label and test id, so screen readers still find the button.
  if (!onPressed) {
    return (
      <span role="button" aria-disabled aria-label={label} data-testid={testId}>
        {disc}
      </span>
    );
  }
  return (
    <Tooltip text={label}>
      <PressScaleSurface
        isFocusable
        label={label}
        cornerRadius={size}
        testId={testId}
        className={styles.button}
        onTap={onPressed}
      >
        {disc}
      </PressScaleSurface>
    </Tooltip>
  );
}
