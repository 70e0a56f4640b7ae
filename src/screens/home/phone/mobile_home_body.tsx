/*
 * Lays out the phone's home in one scrolling view: featured title, banners, continued watching,
 * favourites, the catalog's rows and last the rows of add-ons. The catalog comes in as a prop,
 * while the personal rails read their own providers, so each can appear or vanish without the
 * others. One set of actions is made at the top and handed down to every part that opens or plays
 * something. Pulling down refreshes through the same providers.
 */
import { memo } from 'react';
import type { HomeCatalog, TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { PullToRefresh } from '../../../orvy_design/layout/pull_to_refresh.tsx';
import { ScrollOffsetMemory } from '../../../orvy_design/layout/scroll_offset_memory.tsx';
import { PosterRail } from '../../../orvy_design/rails/poster_rail.tsx';
import { TopTenRail } from '../../../orvy_design/rails/top_ten_rail.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import {
  type RailBuilder,
  StremioCatalogsSection,
} from '../../../sources/stremio/catalog/stremio_catalogs_section.tsx';
import { refreshHome } from '../actions/refresh_home.ts';
import { type HomeActions, useHomeActions } from '../actions/use_home_actions.ts';
import { addonRow } from '../data/addon_row.ts';
import { homeCatalogLoadingProvider } from '../data/home_catalog.ts';
import { homeFavoritesProvider } from '../data/home_lists.ts';
import { homeRowTitle } from '../home_row_title.ts';
import { HomeBanners } from '../status/home_banners.tsx';
import { HomeHero } from './home_hero.tsx';
import { MobileContinueRail } from './mobile_continue_rail.tsx';
import styles from './mobile_home.module.css';
import { HeroSkeleton } from './mobile_home_skeleton.tsx';

/** The home for a thumb: a featured title, and below it one row after the other. */
export function MobileHomeBody({ catalog }: { catalog: HomeCatalog }) {
  // The container itself is kept, not a value from it, because refreshHome needs it later, when
  // somebody pulls.
  const providers = useProviders();
  const actions = useHomeActions();
  return (
    <PullToRefresh onRefresh={() => refreshHome(providers)}>
      <ScrollOffsetMemory memoryKey="tab:home">
        {(scroller) => (
          <div ref={scroller} className={styles.view}>
            <Head hero={catalog.heroItem} actions={actions} />
            <div className={styles.rails}>
              <MobileContinueRail actions={actions} />
              <FavoritesRail actions={actions} />
              <CatalogRails rows={catalog.rows} actions={actions} />
            </div>
            <AddonRails actions={actions} />
          </div>
        )}
      </ScrollOffsetMemory>
    </PullToRefresh>
  );
}

interface HeadProps {
  readonly hero: TmdbListItem | undefined;
  readonly actions: HomeActions;
}

function Head({ hero, actions }: HeadProps) {
  // Tells a hero still to come from one that doesn't exist. While loading, a skeleton holds its
  // place; afterwards a catalog without a hero leaves the space out. The banners are centred only
  // if a hero or its skeleton stands above them.
  const isLoading = useProvider(homeCatalogLoadingProvider);
  return (
    <>
      {hero ? <HomeHero title={hero} actions={actions} /> : isLoading && <HeroSkeleton />}
      <div className={styles.banners}>
        <HomeBanners isCentred={hero !== undefined || isLoading} />
      </div>
    </>
  );
}

function FavoritesRail({ actions }: { actions: HomeActions }) {
  const { home } = useTexts();
  const items = useProvider(homeFavoritesProvider);
  // No favourites means no rail, not an empty one with a heading.
  if (items.length === 0) return null;
  return (
    <PosterRail
      title={home.favorites}
      items={items}
      heroTagPrefix="favorites"
      onOpen={actions.openTitle}
    />
  );
}

interface CatalogRailsProps {
  readonly rows: HomeCatalog['rows'];
  readonly actions: HomeActions;
}

/**
 * Rendered again only when rows or actions are new references, or the texts change. Both props
 * must therefore keep their identity between renders, or the memo saves nothing.
 */
const CatalogRails = memo(function CatalogRails({ rows, actions }: CatalogRailsProps) {
  const texts = useTexts();
  return rows.map((row) => {
    // Only the row with the id "trending" is numbered as a top ten; the others are poster rails.
    // Both kinds must take the same props, as they are filled in by the same lines below.
    const Rail = row.id === 'trending' ? TopTenRail : PosterRail;
    return (
      <Rail
        key={row.id}
        title={homeRowTitle(texts, row)}
        items={row.items}
        heroTagPrefix={row.id}
        onOpen={actions.openTitle}
      />
    );
  });
});

function AddonRails({ actions }: { actions: HomeActions }) {
  // Called by the section for a catalog and its titles, so it must stay a plain function: a hook
  // in here would not belong to this component.
  const rail: RailBuilder = (catalog, titles) => {
    const { title, items } = addonRow(catalog, titles);
    // Passes on the title alone. Anything else the rail hands over is dropped, so titles from
    // add-ons open without a flight tag, in keeping with the missing heroTagPrefix.
    const open = (item: TmdbListItem) => actions.openTitle(item);
    // Gives false when addonRow leaves no items, so no heading stands above an empty row.
    return items.length > 0 && <PosterRail title={title} items={items} onOpen={open} />;
  };
  return <StremioCatalogsSection surface="mobile" rail={rail} />;
}
