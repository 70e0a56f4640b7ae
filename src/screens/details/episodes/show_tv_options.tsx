/*
 * Shows menu entries as a full page of rows for a remote control, and gives the chosen value back
 * as a promise. Selecting a row calls the `close` of the choice page with the value of its entry.
 */
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import type { MenuEntry } from '../../../orvy_design/panels/popup_menu.tsx';
import type { Router } from '../../../platform/navigator/router.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from '../tv/tv_choice_page.module.css';
import { showTvChoicePage } from '../tv/tv_choice_page.tsx';

const CORNER_RADIUS = 14;

interface TvOptionsMenu<Value> {
  readonly title: string;
  readonly subtitle: string;
  readonly artUrl: string | undefined;
  /**
   * Their texts serve as React keys, so no two entries of one menu may read the same.
   */
  readonly entries: readonly MenuEntry<Value>[];
}

/** Ends with what was chosen, if anything. */
export function showTvOptionsMenu<Value>(
  router: Router,
  { entries, ...about }: TvOptionsMenu<Value>,
): Promise<Value | undefined> {
  // `about` passes title, subtitle and art on untouched. Only the row at index 0 has autofocus, is
  // the entry point and has priority 100; the others have 0, so focus has one clear place to
  // start.
  return showTvChoicePage<Value>(router, (close) => ({
    ...about,
    children: (
      <div className={styles.options}>
        {entries.map(({ value, icon, text }, index) => (
          <TvFocusable
            key={text}
            region="tv-page"
            label={`tv-option:${index}`}
            borderRadius={CORNER_RADIUS}
            autofocus={index === 0}
            isEntryPoint={index === 0}
            priority={index === 0 ? 100 : 0}
            onSelect={() => close(value)}
          >
            <div className={styles.row}>
              <Icon image={icon} size={26} />
              <span className={styles.rowTitle}>{text}</span>
            </div>
          </TvFocusable>
        ))}
      </div>
    ),
  }));
}
