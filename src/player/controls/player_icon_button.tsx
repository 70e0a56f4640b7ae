import { Icon } from '../../orvy_design/icons/icon.tsx';
import { ProgressCircle } from '../../orvy_design/progress/progress_circle.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import styles from './player_icon_button.module.css';

const ICON_SHARE = 0.46;
const ENTRY_PRIORITY = 100;

interface PlayerIconButtonProps {
  readonly icon: string;
  /** Names it for the remote's focus, like "player:back". */
  readonly focusKey: string;
  /** What it does, for those who can't see the icon. */
  readonly label: string;
  /** A button without it is disabled. */
  readonly onPressed?: (() => void) | undefined;
  /** Across, in logical pixels. */
  readonly size: number;
  readonly autofocus?: boolean;
  /** Gets the focus when the viewer turns to the controls. */
  readonly isEntryPoint?: boolean;
  readonly isBusy?: boolean;
}

/** A round button over the picture, for a remote. */
export function PlayerIconButton(props: PlayerIconButtonProps) {
  const { icon, focusKey, label, onPressed, size, autofocus = false, isBusy = false } = props;
  const { isEntryPoint = autofocus } = props;
  return (
    <TvFocusable
      region="tv-player-controls"
      label={focusKey}
      spokenName={label}
      borderRadius={size}
      autofocus={autofocus}
      isEntryPoint={isEntryPoint}
      priority={isEntryPoint ? ENTRY_PRIORITY : 0}
      onSelect={onPressed}
    >
      <span
        className={styles.disc}
        data-disabled={!onPressed}
        style={{ width: size, height: size }}
      >
        {isBusy ? (
          <ProgressCircle size={size * ICON_SHARE} color="#fff" />
        ) : (
          <Icon image={icon} size={size * ICON_SHARE} />
        )}
      </span>
    </TvFocusable>
  );
}
