/*
 * Shows the titles at the top of a desktop's home with the pills that act on the current one.
 * DesktopHomeHero owns the place in the list; HeroCarousel reports a new place through
 * onIndexChanged and gets the resulting index back. The title at that index feeds the pills and
 * the click on the picture, so these act on what is shown. An observer on a separate element
 * pauses the turns once that element has been scrolled away.
 */
import info from '@material-symbols/svg-400/rounded/info.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import add from '@material-symbols/svg-400/rounded/playlist_add.svg';
import added from '@material-symbols/svg-400/rounded/playlist_add_check.svg';
import episodes from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useHasBackend } from '../../../core/backend/use_has_backend.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { DesktopHeroActionPill } from '../../../orvy_design/controls/desktop_hero_action_pill.tsx';
import { DesktopHeroIconPill } from '../../../orvy_design/controls/desktop_hero_icon_pill.tsx';
import { RowFocusGroup } from '../../../orvy_design/focus/row_focus_group.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { isFavoriteProvider } from '../../../watch_state/toggle_favorite.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { favoriteKeyOf } from '../../titles/use_toggle_favorite.ts';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { HomeBanners } from '../status/home_banners.tsx';
import styles from './desktop_home.module.css';
import { HeroCarousel } from './hero_carousel.tsx';

interface DesktopHomeHeroProps {
  /** At least one. */
  readonly items: readonly TmdbListItem[];
  readonly actions: HomeActions;
}

/** The head of a desktop's home. */
export function DesktopHomeHero({ items, actions }: DesktopHomeHeroProps) {
  const [place, setPlace] = useState(0);
  const upperPart = useRef<HTMLDivElement>(null);
  const isCollapsed = useIsOutOfSight(upperPart);
  // The place outlives a change of the list, so it is wrapped: place 4 with 3 items left gives 4 %
  // 3 = 1. An empty list would give NaN and no title, hence the need for at least one item.
  const index = place % items.length;
  const title = items[index]!;
  return (
    <div className={styles.hero}>
      <HeroCarousel
        {...{ items, index }}
        onIndexChanged={setPlace}
        isPaused={isCollapsed}
        onOpen={() => actions.openTitle(title)}
      >
        <HeroPills title={title} actions={actions} />
        <HomeBanners />
      </HeroCarousel>
      <div ref={upperPart} className={styles.upperPart} />
    </div>
  );
}

/**
 * A film gets a pill to play and one for more information. A series gets a single pill labelled
 * for its episodes, which still goes through playTitle. The favourite pill appears for both, but
 * needs a backend.
 */
function HeroPills({ title, actions }: { title: TmdbListItem; actions: HomeActions }) {
  const { titles } = useTexts();
  // The selector compares keys, so the pill is busy just while the shown title is the one being
  // resolved.
  const isBusy = useProvider(homeResolvingItemProvider, (key) => key === title.key);
  // While this is undefined, the pill counts as inactive and offers to add the title.
  const isFavorite = useProvider(isFavoriteProvider(favoriteKeyOf(title)));
  const hasBackend = useHasBackend();
  const isSeries = title.mediaType === 'tv';
  return (
    <RowFocusGroup>
      <div className={styles.pills}>
        <DesktopHeroActionPill
          tone="primary"
          icon={isSeries ? episodes : play}
          label={isSeries ? titles.episodes : titles.play}
          isBusy={isBusy}
          onTap={() => actions.playTitle(title)}
          testId="desktop-hero:play"
        />
        {!isSeries && (
          <DesktopHeroActionPill
            tone="ghost"
            icon={info}
            label={titles.moreInfo}
            onTap={() => actions.openTitle(title)}
            testId="desktop-hero:info"
          />
        )}
        {hasBackend && (
          <DesktopHeroIconPill
            icon={add}
            activeIcon={added}
            isActive={isFavorite ?? false}
            label={isFavorite ? titles.removeFavorite : titles.addFavorite}
            onTap={() => actions.toggleFavorite(title)}
            size={48}
            testId="desktop-hero:my-list"
          />
        )}
      </div>
    </RowFocusGroup>
  );
}

/**
 * Tells whether the element has left the viewport entirely. It starts as false, so the hero counts
 * as visible until the observer first reports.
 */
function useIsOutOfSight(element: RefObject<HTMLElement | null>): boolean {
  const [isOutOfSight, setIsOutOfSight] = useState(false);
  useEffect(() => {
    // One call can bring several changes of the same element, oldest first, so the last one holds
    // the present state. Comparing with false keeps an empty batch, where at() gives undefined,
    // from counting as out of sight.
    const observer = new IntersectionObserver((entries) =>
      setIsOutOfSight(entries.at(-1)?.isIntersecting === false),
    );
    // The ref is filled by now: the element is rendered unconditionally, and React attaches refs
    // before it runs effects.
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return isOutOfSight;
}
