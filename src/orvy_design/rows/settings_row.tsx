/*
 * Draws a line of settings in a frame that suits the layout: a TvFocusable on a TV, and a TapArea
 * inside a FocusOutline elsewhere. SettingsRow picks the frame and hands its props on to
 * SettingsRowContent, so the line has the same content in both.
 */
import chevronRight from '@material-symbols/svg-400/rounded/chevron_right-fill.svg';
import type { ReactNode } from 'react';
import { TapArea } from '../../tv_focus/tap_area.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import type { TvFocusableProps } from '../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { FocusOutline } from '../focus/focus_outline.tsx';
import { Icon } from '../icons/icon.tsx';
import { OrphanFreeText } from '../text/orphan_free_text.tsx';
import styles from './settings_row.module.css';

/**
 * `isEntryPoint` and `priority` matter only on a TV, as the TapArea isn't given them.
 */
export interface SettingsRowProps extends Pick<
  TvFocusableProps,
  'label' | 'autofocus' | 'isEntryPoint' | 'priority' | 'role' | 'isChecked'
> {
  readonly title: string;
  readonly subtitle?: string;
  readonly leading?: ReactNode;
  readonly trailing?: ReactNode;
  /** Shown when there is nothing else at the end. */
  readonly hasChevron?: boolean;
  /** Whether a line below sets it apart from the next row. */
  readonly hasDivider?: boolean;
  /**
   * Without it the row keeps its frame, but the frame gets no action.
   */
  readonly onTap?: () => void;
}

/** One line of the settings. */
export function SettingsRow(props: SettingsRowProps) {
  const { label, autofocus, isEntryPoint, priority, role, isChecked, onTap } = props;
  const isTv = useIsTvLayout();
  // The divider follows the frame instead of standing in it, so it is no part of what is pressed
  // or outlined.
  return (
    <>
      {isTv ? (
        <TvFocusable
          {...{ label, autofocus, isEntryPoint, priority, role, isChecked }}
          region="tv-page"
          borderRadius={12}
          onSelect={onTap}
        >
          <SettingsRowContent {...props} />
        </TvFocusable>
      ) : (
        <FocusOutline cornerRadius={8}>
          <div className={styles.surface}>
            <TapArea {...{ label, autofocus, role, isChecked, onTap }} borderRadius={8}>
              <SettingsRowContent {...props} />
            </TapArea>
          </div>
        </FocusOutline>
      )}
      {props.hasDivider && <div className={styles.divider} />}
    </>
  );
}

/** What such a line shows, also where there is nothing to press. */
export function SettingsRowContent(props: SettingsRowProps) {
  // Parts that are left out get no box around them. ActionRow counts on this when it passes false
  // as `trailing` while it isn't busy.
  const { title, subtitle, leading, trailing, hasChevron } = props;
  // `trailing` goes before the chevron: a row with the text "English" at its end shows no chevron,
  // even with `hasChevron` set.
  return (
    <div className={styles.content}>
      {leading && <div className={styles.leading}>{leading}</div>}
      <div className={styles.texts}>
        <div className={styles.title}>{title}</div>
        {subtitle && <OrphanFreeText text={subtitle} className={styles.subtitle} />}
      </div>
      {trailing && <div className={styles.trailing}>{trailing}</div>}
      {!trailing && hasChevron && (
        <Icon image={chevronRight} size={20} className={styles.chevron} />
      )}
    </div>
  );
}
