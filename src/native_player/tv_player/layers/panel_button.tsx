/*
 * Draws a pill with an icon and a text that the TV focus can land on, and calls `onPressed` when
 * it is selected.
 */
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from './panel_button.module.css';

interface PanelButtonProps {
  readonly icon: string;
  readonly text: string;
  readonly autofocus?: boolean;
  readonly onPressed: () => void;
}

/**
 * The focus label is made from the text, for example `panel:Guide`, so it changes along with the
 * text.
 */
export function PanelButton({ icon, text, autofocus, onPressed }: PanelButtonProps) {
  return (
    <TvFocusable
      region="tv-page"
      label={`panel:${text}`}
      borderRadius={radii.pill}
      autofocus={autofocus}
      onSelect={onPressed}
    >
      <span className={styles.button}>
        <Icon image={icon} size={18} />
        {text}
      </span>
    </TvFocusable>
  );
}
