/*
 * Puts together a desktop's home inside one scrolling view: the hero or what takes its place, then
 * the rails for continuing, favourites and the catalog, and last those of the addons. The catalog
 * comes in from the parent, while favourites and the loading state are read from providers by the
 * parts that need them. One set of actions is made here and handed to both the hero and the
 * continue rail. The side inset goes down twice, as a number for the rails and as the CSS variable
 * --inset for the stylesheet.
 */
import { type CSSProperties, useMemo } from 'react';
import type { HomeCatalog } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ScrollOffsetMemory } from '../../../orvy_design/layout/scroll_offset_memory.tsx';
import { DesktopScrollWrapper } from '../../../orvy_design/shells/desktop/desktop_scroll_wrapper.tsx';
import { useDesktopSideInset } from '../../../orvy_design/shells/desktop/use_desktop_side_inset.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import {
  type RailBuilder,
  StremioCatalogsSection,
} from '../../../sources/stremio/catalog/stremio_catalogs_section.tsx';
import { DesktopPosterRail } from '../../titles/desktop_poster_rail.tsx';
import { type HomeActions, useHomeActions } from '../actions/use_home_actions.ts';
import { addonRow } from '../data/addon_row.ts';
import { homeCatalogLoadingProvider } from '../data/home_catalog.ts';
import { homeFavoritesProvider } from '../data/home_lists.ts';
import { heroItemsOf } from '../hero_items.ts';
import { homeRowTitle } from '../home_row_title.ts';
import { HomeBanners } from '../status/home_banners.tsx';
import { DesktopContinueRail } from './desktop_continue_rail.tsx';
import styles from './desktop_home.module.css';
import { DesktopHomeHero } from './desktop_home_hero.tsx';
import { HeroSkeleton } from './desktop_home_skeleton.tsx';
import { DesktopTopTenRail } from './desktop_top_ten_rail.tsx';

/** The home for the mouse: the titles of the day, and below them rails that turn like pages. */
export function DesktopHomeBody({ catalog }: { catalog: HomeCatalog }) {
  const inset = useDesktopSideInset();
  const actions = useHomeActions();
  return (
    <DesktopScrollWrapper>
      <ScrollOffsetMemory memoryKey="tab:home">
        {(scroller) => (
          <div
            ref={scroller}
            className={styles.view}
            style={{ '--inset': `${inset}px` } as CSSProperties}
          >
            <Head catalog={catalog} actions={actions} />
            <div className={styles.rails}>
              <DesktopContinueRail {...{ actions, inset }} />
              <FavoritesRail inset={inset} />
              <CatalogRails {...{ catalog, inset }} />
            </div>
            <AddonRails inset={inset} />
          </div>
        )}
      </ScrollOffsetMemory>
    </DesktopScrollWrapper>
  );
}

interface HeadProps {
  readonly catalog: HomeCatalog;
  readonly actions: HomeActions;
}

/**
 * Has three outcomes, tried in order: the hero, its skeleton, the bare banners. DesktopHomeHero
 * draws HomeBanners itself, so they are added here just for the case without a hero and never
 * stand on the page twice.
 */
function Head({ catalog, actions }: HeadProps) {
  // heroItemsOf builds a new array on each call; the memo keeps the same one for as long as the
  // catalog is the same object.
  const items = useMemo(() => heroItemsOf(catalog), [catalog]);
  const isLoading = useProvider(homeCatalogLoadingProvider);
  // Comes before the loading check, so a catalog that is loading again keeps its hero if it still
  // has titles.
  if (items.length > 0) return <DesktopHomeHero {...{ items, actions }} />;
  if (isLoading) return <HeroSkeleton />;
  return (
    <div className={styles.banners}>
      <HomeBanners />
    </div>
  );
}

function FavoritesRail({ inset }: { inset: number }) {
  const { home } = useTexts();
  const items = useProvider(homeFavoritesProvider);
  // With no favourites this is false, which React renders as nothing, so no empty heading is left
  // behind.
  return items.length > 0 && <DesktopPosterRail title={home.favorites} {...{ items, inset }} />;
}

function CatalogRails({ catalog, inset }: { catalog: HomeCatalog; inset: number }) {
  const texts = useTexts();
  // Rows keep the order of the catalog. The id picks the look, ranked cards for 'trending' and
  // plain posters for the rest, and serves as the key, so it has to be unique among the rows.
  return catalog.rows.map((row) =>
    row.id === 'trending' ? (
      <DesktopTopTenRail key={row.id} items={row.items} inset={inset} />
    ) : (
      <DesktopPosterRail
        key={row.id}
        title={homeRowTitle(texts, row)}
        items={row.items}
        inset={inset}
      />
    ),
  );
}

function AddonRails({ inset }: { inset: number }) {
  const rail: RailBuilder = (catalog, titles) => {
    const { title, items } = addonRow(catalog, titles);
    // An addon's catalog without items gets no rail, and so no heading either.
    return items.length > 0 && <DesktopPosterRail {...{ title, items, inset }} />;
  };
  return <StremioCatalogsSection surface="desktop" rail={rail} />;
}
