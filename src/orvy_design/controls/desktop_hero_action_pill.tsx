/*
 * Draws a labelled action with an icon inside an interactive frame. The frame reports hover, focus
 * and press to a render function, which turns them into data attributes for the stylesheet and a
 * highlight for the focus.
 */
import { InteractiveCardFrame } from '../cards/interactive_card_frame.tsx';
import { FocusHighlightFrame } from '../focus/focus_highlight_frame.tsx';
import { Icon } from '../icons/icon.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { radii } from '../theme/app_theme.ts';
import styles from './desktop_hero_pills.module.css';

interface DesktopHeroActionPillProps {
  readonly icon: string;
  readonly label: string;
  readonly onTap?: (() => void) | undefined;
  readonly tone: 'primary' | 'ghost';
  readonly isBusy?: boolean;
  readonly testId?: string;
}

/** What a desktop offers first for a title. */
export function DesktopHeroActionPill(props: DesktopHeroActionPillProps) {
  // While busy the frame gets no onTap, so a second tap can't reach the caller. The loader takes
  // the icon's slot and the label stays.
  const { icon, label, onTap, tone, isBusy = false, testId } = props;
  // Hover and focus both light the pill, but only focus draws the outline around it.
  return (
    <InteractiveCardFrame label={label} onTap={isBusy ? undefined : onTap} testId={testId}>
      {({ hovered, focused, pressed }) => (
        <FocusHighlightFrame isHighlighted={focused} cornerRadius={radii.pill}>
          <div
            className={`${styles.action} ${styles[tone]}`}
            data-lit={hovered || focused}
            data-pressed={pressed}
          >
            <span className={styles.slot}>
              {isBusy ? <BrandLoader tone="mono" size="sm" /> : <Icon image={icon} />}
            </span>
            <span className={styles.label}>{label}</span>
          </div>
        </FocusHighlightFrame>
      )}
    </InteractiveCardFrame>
  );
}
