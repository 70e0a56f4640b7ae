/*
 * Stacks the backgrounds, the black layer, the pages and the side rail of a TV, and ties them
 * together. Pages receive registries through contexts and put their art and their wish for black
 * there; the layers beside them draw from the same registries. One focus object per shell listens
 * to the document, remembers places by location and reports whether the rail has the focus, which
 * widens the rail and shows the shade.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { TvFocusRegistryScope } from '../../../tv_focus/scope/tv_focus_registry_scope.tsx';
import { TvShellRegionView } from '../../../tv_focus/scope/tv_shell_region_view.tsx';
import { useTvFocusScopeData } from '../../../tv_focus/scope/use_tv_focus_scope_data.ts';
import { AmbientBackdrop } from '../../page_art/ambient_backdrop.tsx';
import { BackdropArtRegistry } from '../../page_art/backdrop_art_registry.ts';
import {
  BackdropArtRegistryScope,
  TvAmbientRegistryScope,
} from '../../page_art/page_art_scopes.ts';
import { TvAmbientRegistry } from '../../page_art/tv_ambient_registry.ts';
import { TvBackdropArtLayer } from '../../page_art/tv_backdrop_art_layer.tsx';
import { TvShellLayer } from '../tv_shell_layer.tsx';
import { TvShellKeySetScope, TvShellLayerRequests } from '../tv_shell_layer_requests.ts';
import styles from './tv_navigation_shell.module.css';
import { TvShellFocus } from './tv_shell_focus.ts';
import { type RailContent, type TvNavItem, TvSideNav } from './tv_side_nav.tsx';

interface TvNavigationShellProps extends RailContent {
  /** Path of the page on top. */
  readonly location: string;
  /** Whether the page has the screen to itself. */
  readonly isBare: boolean;
  /** The stack of pages. */
  readonly children: ReactNode;
}

/** A TV's pages between their backgrounds and the rail that leads to them. */
export function TvNavigationShell(props: TvNavigationShellProps) {
  // Destinations are taken out because their presses get wrapped below; the foot and the profile
  // go to the rail unchanged.
  const { location, isBare, children, destinations, ...rail } = props;
  // Created once and kept for the life of the shell: a new registry on a later render would lose
  // what the pages have registered.
  const [ambient] = useState(() => new TvAmbientRegistry());
  const [art] = useState(() => new BackdropArtRegistry());
  const [layers] = useState(() => new TvShellLayerRequests());
  const { focus, isRailFocused } = useTvShellFocus(location);

  const pages = (
    <TvFocusRegistryScope registry={focus.registry}>
      <TvAmbientRegistryScope value={ambient}>
        <BackdropArtRegistryScope value={art}>
          <TvShellKeySetScope value={layers}>{children}</TvShellKeySetScope>
        </BackdropArtRegistryScope>
      </TvAmbientRegistryScope>
    </TvFocusRegistryScope>
  );
  // Also where the focus is on the page that is open, its press leads into the page.
  const enter = ({ onSelect }: TvNavItem) => {
    onSelect();
    // Choosing the page that is already open changes no location, so no effect would move the
    // focus. For another page the new location starts the restore again, which replaces this one.
    focus.restoreSoon();
  };
  // Parts stand from back to front. A bare page loses the backdrops, shade and rail but keeps the
  // black layer. Hidden parts still hold their slots as false, so the pages' element stays the
  // same and its content is not mounted anew.
  return (
    <TvShellRegionView>
      <div className={styles.shell}>
        {!isBare && <AmbientBackdrop registry={ambient} />}
        {!isBare && <TvBackdropArtLayer registry={art} />}
        <TvShellLayer requests={layers} />
        <div className={isBare ? styles.wholeScreen : styles.besideRail}>{pages}</div>
        {!isBare && <div className={styles.shade} data-shown={isRailFocused} />}
        {!isBare && (
          <TvSideNav
            {...rail}
            isExpanded={isRailFocused}
            destinations={destinations.map((item) => ({ ...item, onSelect: () => enter(item) }))}
          />
        )}
      </div>
    </TvShellRegionView>
  );
}

function useTvShellFocus(location: string) {
  const data = useTvFocusScopeData();
  const page = usePage();
  const [isRailFocused, setIsRailFocused] = useState(false);
  const [focus] = useState(() => {
    // Asked at the moment of recovery, not at creation, as another page may have come on top
    // since. Without a page around it the shell counts as being on top.
    const isOnTop = () => page?.isTop ?? true;
    return new TvShellFocus({ data, isOnTop, onRailFocus: setIsRailFocused });
  });
  // Stands before the location effect so that the listeners are in place when the first focus is
  // set. The function that start returns removes them and stops pending timers.
  useEffect(() => focus.start(), [focus]);
  useEffect(() => focus.showLocation(location), [focus, location]);
  return { focus, isRailFocused };
}
