/*
 * Draws the TV home as one scroller: the billboard if the catalogue gives hero items, an empty box
 * in its place while the catalogue loads, and the rows below. One owner object names this page in
 * what is registered for it, and actions and focusedTitle pass down to billboard and rows.
 * useRowKeys watches the keys pressed in the rows; its effect and its key handler both send the
 * focus to the node that the scope's registry calls best for 'tv-page'.
 */
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react';
import type { HomeCatalog } from '../../../catalog/tmdb/tmdb_titles.ts';
import { BackdropScrollReporter } from '../../../orvy_design/page_art/backdrop_scroll_reporter.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { focusedNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import { useTvFocusScopeData } from '../../../tv_focus/scope/use_tv_focus_scope_data.ts';
import { TvScrollTopAnchor } from '../../../tv_focus/tv_scroll_top_anchor.tsx';
import { useHomeActions } from '../actions/use_home_actions.ts';
import { homeCatalogLoadingProvider } from '../data/home_catalog.ts';
import {
  homeContinueEntriesProvider,
  homeFavoritesProvider,
  homeListsLoadingProvider,
} from '../data/home_lists.ts';
import { homeDegradedProvider } from '../data/home_state.ts';
import { heroItemsOf } from '../hero_items.ts';
import { HomeBanners } from '../status/home_banners.tsx';
import { HomeAnchor } from './home_anchor.tsx';
import { StillFocus } from './still_focus.tsx';
import { TvBillboard } from './tv_billboard.tsx';
import styles from './tv_home.module.css';
import { TvHomeRows } from './tv_home_rows.tsx';
import { useFocusedTitle } from './use_focused_title.ts';

/** The home for a remote: the titles of the day, and below them one row after the other. */
export function TvHomeBody({ catalog }: { catalog: HomeCatalog }) {
  const scroller = useRef<HTMLDivElement>(null);
  // A plain object that serves for its identity alone. The initialiser makes it once, so what is
  // registered under it can be taken back under the same one.
  const [owner] = useState(() => ({}));
  const actions = useHomeActions();
  const focusedTitle = useFocusedTitle(owner);
  const heroItems = useMemo(() => heroItemsOf(catalog), [catalog]);
  const hasHero = heroItems.length > 0;
  const isLoading = useProvider(homeCatalogLoadingProvider);
  // The hook stands before the && so that it runs on every draw, with a hero or without.
  const isSettling = useProvider(homeListsLoadingProvider) && !hasHero;
  // A banner that goes moves the rows as well.
  useProvider(homeDegradedProvider);
  const rowKeys = useRowKeys(hasHero);
  return (
    <BackdropScrollReporter owner={owner}>
      <div ref={scroller} className={styles.view}>
        <StillFocus scroller={scroller}>
          {hasHero ? (
            <TvScrollTopAnchor>
              <div className={styles.billboard}>
                <TvBillboard items={heroItems} {...{ owner, actions, focusedTitle }} />
              </div>
            </TvScrollTopAnchor>
          ) : (
            isLoading && <div className={styles.billboard} />
          )}
          <div className={styles.rows} {...rowKeys}>
            {!hasHero && !isLoading && <HomeBanners />}
            <TvHomeRows rows={catalog.rows} {...{ scroller, actions, focusedTitle }} />
          </div>
          {isSettling && <HomeAnchor label="home:settling-anchor" />}
        </StillFocus>
      </div>
    </BackdropScrollReporter>
  );
}

/** Leads from the rows back to where the home begins. */
function useRowKeys(hasHero: boolean) {
  const { registry } = useTvFocusScopeData();
  const hasMoved = useRef(false);
  const hasOwnLists = useHasOwnLists();
  const begin = () => registry?.bestNode('tv-page');

  // Who has done nothing yet is led to what came first.
  const hadHero = useRef(hasHero);
  // Without a dependency list this runs after each draw, but isLate holds only in the run where
  // the hero has just come: the next one finds hadHero already true. The focus moves only if it is
  // in the rows, no key was pressed there and both own lists are empty.
  useEffect(() => {
    const isLate = hasHero && !hadHero.current;
    hadHero.current = hasHero;
    const isUntouched = !hasMoved.current && !hasOwnLists;
    if (isLate && isUntouched && document.activeElement?.closest(`.${styles.rows}`))
      begin()?.focus();
  });

  /** Also of keys that a card keeps to itself. */
  const noteKey = () => {
    hasMoved.current = true;
  };
  const lead = (event: KeyboardEvent<HTMLElement>) => {
    const key = remoteKeyOf(event.nativeEvent);
    // Up counts only from the first row and with a hero above it; back counts from any row.
    const isUpFromTop = key === 'up' && hasHero && isInFirstRow(event);
    const first = begin();
    // From the first one, back leads out of the home.
    if ((key !== 'back' && !isUpFromTop) || !first || first === focusedNode()) return;
    // Reached only when the focus really goes somewhere. Other keys, and back on the first node
    // itself, pass on untouched.
    event.preventDefault();
    first.focus();
  };
  return { onKeyDownCapture: noteKey, onKeyDown: lead };
}

function useHasOwnLists(): boolean {
  // Both hooks run before the ||, which would otherwise skip the second one.
  const isWatching = useProvider(homeContinueEntriesProvider, ({ length }) => length > 0);
  const hasFavorites = useProvider(homeFavoritesProvider, ({ length }) => length > 0);
  return isWatching || hasFavorites;
}

/**
 * Compares the section around the key's target with the first one in the rows. A target that is no
 * element gives false, which equals no section.
 */
function isInFirstRow({ target, currentTarget }: KeyboardEvent<HTMLElement>): boolean {
  const row = target instanceof Element && target.closest('section');
  return row === currentTarget.querySelector('section');
}
