import type { ReactNode } from 'react';
import { TapArea } from '../../tv_focus/tap_area.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { Icon } from '../icons/icon.tsx';
import { radii } from '../theme/app_theme.ts';
import styles from './chip_button.module.css';

interface ChipButtonProps {
  readonly label: string;
  readonly isSelected: boolean;
  readonly onSelected: () => void;
  readonly icon?: string;
  /** Lower than usual. */
  readonly isCompact?: boolean;
  /** For the remote, with a ring of its own. */
  readonly isTvStyle?: boolean;
  /** Has a remote like to enter the page here, the highest first. */
  readonly tvEntryPriority?: number;
  /** Names it for the focus and for tests. */
  readonly focusId?: string;
}

/** One of a few choices that stand beside each other. */
export function ChipButton(props: ChipButtonProps) {
  const { label, icon, isSelected, isCompact = false, isTvStyle = false, focusId } = props;
  const content: ReactNode = (
    <span
      className={styles.chip}
      data-selected={isSelected}
      data-compact={isCompact}
      data-tv={isTvStyle}
    >
      {icon && <Icon image={icon} size={18} />}
      {label}
    </span>
  );
  const common = { role: 'radio', isChecked: isSelected, label: focusId } as const;
  if (!isTvStyle) {
    return (
      <div className={styles.tappable}>
        <TapArea {...common} borderRadius={radii.input} onTap={props.onSelected}>
          {content}
        </TapArea>
      </div>
    );
  }
  return (
    <TvFocusable
      {...common}
      region="tv-page"
      borderRadius={radii.card}
      isEntryPoint={props.tvEntryPriority !== undefined}
      priority={props.tvEntryPriority}
      onSelect={props.onSelected}
    >
      {content}
    </TvFocusable>
  );
}
