/*
 * Shows one title of the day at a time and moves on by itself while the focus is inside. The place
 * says which title is on, and the turn is a counter whose change starts the time anew for the
 * rotation and the dashes. Presses are held off for a moment after a change, and the picture is
 * given to the shell through a registry instead of being drawn here.
 */
import { memo, useEffect, useRef, useState } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { FocusWithinBuilder } from '../../../orvy_design/focus/focus_within_builder.tsx';
import { PageDashes } from '../../../orvy_design/hero/page_dashes.tsx';
import { useRotation } from '../../../orvy_design/hero/use_rotation.ts';
import { backdropArtFromUrl } from '../../../orvy_design/page_art/backdrop_art.tsx';
import { useBackdropArtRegistry } from '../../../orvy_design/page_art/page_art_scopes.ts';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { HomeBanners } from '../status/home_banners.tsx';
import { BillboardActions } from './billboard_actions.tsx';
import { BillboardCopy } from './billboard_copy.tsx';
import styles from './tv_billboard.module.css';
import type { FocusedTitle } from './use_focused_title.ts';

/** Whoever pressed as the titles changed meant the one before. */
const HOLD_MS = 600;

interface TvBillboardProps {
  readonly items: readonly TmdbListItem[];
  readonly actions: HomeActions;
  readonly focusedTitle: FocusedTitle;
  /** Under whom the page's art is registered. */
  readonly owner: object;
}

/** The titles of the day, which change while the focus is on them. */
export const TvBillboard = memo(function TvBillboard(props: TvBillboardProps) {
  const { items, actions, focusedTitle, owner } = props;
  const [place, setPlace] = useState(0);
  const [turn, setTurn] = useState(0);
  const [hasFocus, setHasFocus] = useState(false);
  // No change has happened yet, and minus infinity lets the first press through at once.
  const lastChange = useRef(-Infinity);
  // The place may run past the end, as after the last of eight, where 8 % 8 is 0 again, or when a
  // shorter list arrives. The list must not be empty, since there would be no title to show.
  const index = place % items.length;
  const title = items[index]!;
  const isRotating = hasFocus && items.length > 1;
  const beginTurn = () => setTurn((old) => old + 1);

  useRotation({
    turn,
    isRunning: isRotating,
    onEnd() {
      lastChange.current = performance.now();
      setPlace(index + 1);
      beginTurn();
    },
  });
  const root = useBackdrop(owner, title.backdropUrl);
  useEffect(() => {
    // With the focus inside, each new title is warmed up, and the colour left by a card is taken
    // back.
    if (!hasFocus) return;
    focusedTitle.uncolor();
    focusedTitle.warmUp(title);
  }, [focusedTitle, hasFocus, title]);

  // At 599 ms after a change the press is dropped, at 600 ms it counts for the title now on show.
  const unlessJustChanged = (act: (title: TmdbListItem) => void) => () => {
    if (performance.now() - lastChange.current >= HOLD_MS) act(title);
  };
  // Entering and leaving both start a fresh turn, so time from an earlier visit isn't carried
  // over.
  const follow = (isInside: boolean) => {
    setHasFocus(isInside);
    beginTurn();
  };
  return (
    <FocusWithinBuilder onFocusChange={follow}>
      {() => (
        <div
          ref={root}
          className={styles.billboard}
          // The buttons keep OK to themselves.
          onKeyDownCapture={isRotating ? beginTurn : undefined}
        >
          <BillboardCopy title={title} />
          <BillboardActions
            title={title}
            onPlay={unlessJustChanged(actions.playTitle)}
            onMoreInfo={unlessJustChanged((shown) => actions.openTitle(shown))}
            onFavorite={unlessJustChanged(actions.toggleFavorite)}
          />
          <HomeBanners />
          {items.length > 1 && (
            <div className={styles.pages}>
              <PageDashes count={items.length} isRunning={isRotating} {...{ index, turn }} />
            </div>
          )}
        </div>
      )}
    </FocusWithinBuilder>
  );
});

/** Has the shell paint the picture behind the element that gets the reference. */
function useBackdrop(owner: object, url: string | undefined) {
  const element = useRef<HTMLDivElement>(null);
  const registry = useBackdropArtRegistry();
  const pageAnimation = usePageAnimation();
  useEffect(() => {
    const art = backdropArtFromUrl(url, 'hero:art:none', element.current!.offsetHeight);
    registry?.register(owner, art, pageAnimation);
  }, [owner, url, registry, pageAnimation]);
  // Kept apart from the effect above, so that another picture is registered without withdrawing
  // the owner first; that happens only when the owner or the registry changes, or on unmount.
  useEffect(() => () => registry?.unregister(owner), [owner, registry]);
  return element;
}
