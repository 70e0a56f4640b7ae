/*
 * Draws the desktop header from the search state and callbacks that the shell passes in. It keeps
 * no state itself: the path decides whether the background follows the scroll offset, and the
 * search object decides whether the suggestions show. Navigation, from the logo as from the tabs,
 * goes out through onNavigate.
 */
import type { MotionValue } from 'motion';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandLogoSlot } from '../../../orvy_design/brand/brand_logo_slot.tsx';
import { HeaderBackground } from '../../../orvy_design/shells/desktop/header_background.tsx';
import { HeaderNavRow } from '../../../orvy_design/shells/desktop/header_nav_row.tsx';
import { HeaderSearchArea } from '../../../orvy_design/shells/desktop/header_search_area.tsx';
import { useOutsideTap } from '../../../orvy_design/shells/use_outside_tap.ts';
import { routeHasAmbientArt } from '../../routes/route_pages.tsx';
import type { SearchShellProps } from '../search_shell_props.ts';
import { ShellSearchField, ShellSuggestions } from '../shell_search_field.tsx';
import styles from './desktop_header.module.css';

/**
 * Passed to the suggestions as their greatest height; the phone's header has a lower limit.
 */
const MAX_SUGGESTIONS_HEIGHT = 320;

/**
 * DesktopShellScaffold keeps isBare and children for itself and passes on the rest, adding the
 * scroll offset.
 */
interface DesktopHeaderProps extends Omit<SearchShellProps, 'isBare' | 'children'> {
  readonly scrollOffset: MotionValue<number>;
}

/** Above every page of a desktop: the way home, the tabs, the search, who watches. */
export function DesktopHeader(props: DesktopHeaderProps) {
  const { path, search, profileChip, onNavigate, scrollOffset } = props;
  const { shell } = useTexts();
  // The ref is on the whole header, so a tap on the logo or a tab doesn't count as outside and
  // doesn't dismiss the search by this way. Escape in the field calls the same dismiss.
  const header = useOutsideTap<HTMLElement>(search.dismiss);
  return (
    <header ref={header} className={styles.header}>
      <HeaderBackground isScrollAware={routeHasAmbientArt(path)} scrollOffset={scrollOffset} />
      <div className={styles.content}>
        <button
          type="button"
          className={styles.home}
          aria-label={shell.home}
          onClick={() => onNavigate('/home')}
        >
          <BrandLogoSlot mode="wordmark" tone="light" size={30} />
        </button>
        <HeaderSearchArea
          navRow={<HeaderNavRow path={path} onNavigate={onNavigate} />}
          field={<ShellSearchField search={search} onEscape={search.dismiss} />}
          input={search.field}
          hasText={search.text !== ''}
          panel={
            search.isPanelOpen && (
              <ShellSuggestions search={search} maxHeight={MAX_SUGGESTIONS_HEIGHT} />
            )
          }
        />
        <div className={styles.profile}>{profileChip}</div>
      </div>
    </header>
  );
}
