/*
 * Draws two labelled buttons for live channels. Neither holds any state: text and action come from
 * the caller, and `PressScaleSurface` takes care of the pressing.
 */
import channelsIcon from '@material-symbols/svg-400/rounded/live_tv.svg';
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import styles from './live_buttons.module.css';

interface LiveButtonProps {
  /**
   * Is both the visible text and the label of the surface, so it has to arrive in the viewer's
   * language.
   */
  readonly label: string;
  readonly onTap: () => void;
}

/** Opens the list of channels. */
export function LiveChannelsButton({ label, onTap }: LiveButtonProps) {
  return (
    <PressScaleSurface
      isFocusable
      label={label}
      cornerRadius={22}
      testId="player:inapp-live-channels"
      onTap={onTap}
    >
      <span className={styles.channels}>
        <Icon image={channelsIcon} size={20} />
        {label}
      </span>
    </PressScaleSurface>
  );
}

/** Skips what a slow channel has fallen behind. */
export function BackToLiveButton({ label, onTap }: LiveButtonProps) {
  // Knows nothing of how far behind the channel is. When to show it, and the skipping itself, are
  // up to the caller.
  return (
    <PressScaleSurface
      isFocusable
      label={label}
      cornerRadius={18}
      testId="player:inapp-back-to-live"
      onTap={onTap}
    >
      <span className={styles.backToLive}>{label}</span>
    </PressScaleSurface>
  );
}
