/*
 * Shows the banners and then every row of the catalog as a paged rail of poster cards, in the
 * order the catalog gives them. There is no featured title and nothing personal, and a tap on a
 * card opens its title.
 */
import type { HomeCatalog } from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { PosterCard } from '../../orvy_design/cards/poster_card.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { PagedRail } from '../../orvy_design/rails/paged_rail.tsx';
import { useHomeActions } from './actions/use_home_actions.ts';
import { homeRowTitle } from './home_row_title.ts';
import styles from './plain_home_body.module.css';
import { HomeBanners } from './status/home_banners.tsx';

/** The rows alone, until phones and desktops have homes of their own. */
export function PlainHomeBody({ catalog }: { catalog: HomeCatalog }) {
  // Texts are needed only for the headings: homeRowTitle works each one out from the row.
  const texts = useTexts();
  // Of these actions only openTitle is used, and it gets the title without a flight tag.
  const actions = useHomeActions();
  return (
    <div className={styles.page}>
      <HomeBanners />
      {catalog.rows.map((row) => (
        <PagedRail
          key={row.id}
          title={homeRowTitle(texts, row)}
          height={344}
          gap={16}
          inset={16}
          backLabel=""
          forwardLabel=""
          cards={row.items.map((title) => (
            <PosterCard
              key={title.key}
              title={title.title}
              posterUrl={title.posterUrl}
              width={176}
              onTap={() => actions.openTitle(title)}
            />
          ))}
        />
      ))}
    </div>
  );
}

/**
 * Stands in while there is no catalog: a loader alone, with no shapes of the rows to come.
 */
export function PlainHomeLoading() {
  return (
    <div className={styles.loading}>
      <BrandLoader size="xl" />
    </div>
  );
}
