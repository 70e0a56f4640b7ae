/*
 * Frames the pages on a phone and tells them, through MobileShellScope, how much room the header,
 * the bar and the safe area take. Path, isBare and the keyboard together decide what is on show.
 * The bar and the fade are removed outright while the keyboard is open, whereas the header stays
 * mounted and is only hidden or shown by its layer.
 */
import { useMemo } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandBackdrop } from '../../../orvy_design/backdrop/brand_backdrop.tsx';
import { BrandLogoSlot } from '../../../orvy_design/brand/brand_logo_slot.tsx';
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { useKeyboardHeight } from '../../../orvy_design/layout/use_keyboard_height.ts';
import { useSnackBarInset } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { HideableShellLayer } from '../../../orvy_design/shells/mobile/hideable_shell_layer.tsx';
import { MobileNavBar } from '../../../orvy_design/shells/mobile/mobile_nav_bar.tsx';
import { ShellFocusRoot } from '../../../orvy_design/shells/mobile/shell_focus_root.tsx';
import {
  type MobileShellInsets,
  MobileShellScope,
} from '../../../orvy_design/shells/mobile_shell_scope.ts';
import { useOutsideTap } from '../../../orvy_design/shells/use_outside_tap.ts';
import { useIsTopPage } from '../../../platform/navigator/use_page.ts';
import { useSafeArea } from '../../../platform/screen/use_safe_area.ts';
import { routeUsesTallTopInset } from '../../routes/route_pages.tsx';
import type { SearchShellProps } from '../search_shell_props.ts';
import { ShellSearchField, ShellSuggestions } from '../shell_search_field.tsx';
import styles from './mobile_shell_scaffold.module.css';

/** In logical pixels. */
const HEADER_HEIGHT = 68;
/**
 * These three add up, with the safe area, to the bottom inset, so a change to the bar's size or
 * place has to be made here too.
 */
const BAR_HEIGHT = 56;
const BAR_MARGIN = 10;
const SPACE_ABOVE_BAR = 16;
const MAX_SUGGESTIONS_HEIGHT = 280;

/**
 * The header uses the first when the whole shell hides, as the bar does, and the second when it
 * comes or goes while the bar stays.
 */
const LEAVE_MS = 200;
const HEADER_MS = 240;

/** What surrounds the pages on a phone: a header with the search above, a bar with the tabs below. */
export function MobileShellScaffold(props: SearchShellProps) {
  const { path, isBare, onNavigate, children } = props;
  const isKeyboardOpen = useKeyboardHeight() > 0;
  const { top, bottom } = useSafeArea();
  // With a safe area of 47 above and 34 below, topInset is 47 + 68 = 115 and bottomInset 34 + 10 +
  // 56 + 16 = 116. An open keyboard sets only the bottom to 0; a bare page gets 0 for all three.
  const insets = useMemo<MobileShellInsets>(
    () => ({
      topInset: isBare ? 0 : top + HEADER_HEIGHT,
      safeTop: isBare ? 0 : top,
      bottomInset:
        isBare || isKeyboardOpen ? 0 : bottom + BAR_MARGIN + BAR_HEIGHT + SPACE_ABOVE_BAR,
    }),
    [isBare, isKeyboardOpen, top, bottom],
  );
  // Tests only how the path begins, so "/details/5" and "/series/5/2" both match. Such pages hide
  // the header and the bar but keep their insets, which depend on isBare and not on this.
  const isHidden = isBare || /^\/(details|series)/.test(path);
  // Only the top page lifts the snack bar, and only while the bar isn't hidden. useIsTopPage()
  // must stay first in the condition: behind !isHidden it would be skipped at times, and React
  // needs the same hooks in each render.
  useSnackBarInset(useIsTopPage() && !isHidden ? insets.bottomInset : 0);
  return (
    <BrandBackdrop>
      <ShellFocusRoot className={styles.shell}>
        <MobileShellScope value={insets}>
          <div className={styles.page}>{children}</div>
        </MobileShellScope>
        {!isKeyboardOpen && (
          <>
            <HideableShellLayer
              isHidden={isHidden}
              durationMs={LEAVE_MS}
              hiddenOffset={0}
              className={styles.fade}
            />
            <HideableShellLayer
              isHidden={isHidden}
              durationMs={LEAVE_MS}
              hiddenOffset={1.4}
              className={styles.bar}
            >
              <MobileNavBar path={path} onSelect={onNavigate} />
            </HideableShellLayer>
          </>
        )}
        <HideableShellLayer
          isHidden={isHidden || !routeUsesTallTopInset(path)}
          durationMs={isHidden ? LEAVE_MS : HEADER_MS}
          hiddenOffset={-1}
          className={styles.headerPlace}
        >
          <Header {...props} />
        </HideableShellLayer>
      </ShellFocusRoot>
    </BrandBackdrop>
  );
}

function Header({ search, profileChip, onNavigate }: SearchShellProps) {
  const { shell } = useTexts();
  // The suggestions are drawn inside this element, so a tap on one isn't outside and doesn't close
  // the panel before it is handled.
  const header = useOutsideTap<HTMLElement>(search.dismiss);
  return (
    <header ref={header} className={styles.header}>
      <PressScaleSurface
        isFocusable
        cornerRadius={14}
        label={shell.home}
        onTap={() => onNavigate('/home')}
      >
        <div className={styles.brand}>
          <BrandLogoSlot mode="icon" tone="light" size={28} />
        </div>
      </PressScaleSurface>
      <div className={styles.search}>
        <ShellSearchField search={search} />
        {search.isPanelOpen && (
          <div className={styles.suggestions}>
            <ShellSuggestions search={search} maxHeight={MAX_SUGGESTIONS_HEIGHT} />
          </div>
        )}
      </div>
      <div className={styles.profile}>{profileChip}</div>
    </header>
  );
}
