/*
 * Draws an icon button whose measures all follow from one size, wrapped in a tooltip that shares
 * its label. The interactive frame supplies hover, focus and press, which become data attributes
 * for the stylesheet.
 */
import { type CSSProperties } from 'react';
import { InteractiveCardFrame } from '../cards/interactive_card_frame.tsx';
import { FocusHighlightFrame } from '../focus/focus_highlight_frame.tsx';
import { Icon } from '../icons/icon.tsx';
import styles from './desktop_hero_pills.module.css';
import { Tooltip } from './tooltip.tsx';

/**
 * Share of the button's size that the icon fills: a size of 50 gives an icon of 23.
 */
const ICON_SHARE = 0.46;

interface DesktopHeroIconPillProps {
  readonly icon: string;
  /** Stands for the active state; without it the icon turns red. */
  readonly activeIcon?: string;
  readonly isActive?: boolean;
  /** Also its tooltip; may be empty. */
  readonly label: string;
  readonly onTap?: (() => void) | undefined;
  readonly size: number;
  readonly testId?: string;
}

/** A round button over a picture. */
export function DesktopHeroIconPill(props: DesktopHeroIconPillProps) {
  const { icon, activeIcon, isActive = false, label, onTap, size, testId } = props;
  // An active button without an activeIcon keeps its usual icon and is marked red instead. The
  // result is also the key of the span around the icon, so a changed icon mounts a new span rather
  // than updating the old one.
  const shown = isActive && activeIcon ? activeIcon : icon;
  return (
    <Tooltip text={label}>
      <InteractiveCardFrame label={label} onTap={onTap} testId={testId}>
        {({ hovered, focused, pressed }) => (
          <FocusHighlightFrame isHighlighted={focused} cornerRadius={size / 2}>
            <div
              className={styles.icon}
              data-lit={hovered || focused}
              data-hovered={hovered}
              data-pressed={pressed}
              data-red={isActive && !activeIcon}
              style={{ '--size': `${size}px` } as CSSProperties}
            >
              <span key={shown} className={styles.change}>
                <Icon image={shown} size={ICON_SHARE * size} />
              </span>
            </div>
          </FocusHighlightFrame>
        )}
      </InteractiveCardFrame>
    </Tooltip>
  );
}
