/*
 * Draws the trending titles as a paged rail of ranked posters, with the clicks and other card
 * props supplied per item by useTitleCard.
 */
import { memo } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { RankedPosterCard } from '../../../orvy_design/cards/ranked_poster_card.tsx';
import { PagedRail } from '../../../orvy_design/rails/paged_rail.tsx';
import { useTitleCard } from '../../titles/use_title_card.ts';

interface DesktopTopTenRailProps {
  readonly items: readonly TmdbListItem[];
  readonly inset: number;
}

/**
 * The memo compares props by reference, and CatalogRails passes row.items on as it is, so an
 * unchanged row skips the render.
 */
export const DesktopTopTenRail = memo(function DesktopTopTenRail(props: DesktopTopTenRailProps) {
  const { items, inset } = props;
  const { home, details } = useTexts();
  const actionsOf = useTitleCard();
  // Rank is the position in the list plus one: 20 items give ranks 1 to 10 and the rest are
  // dropped, while 6 items give six cards.
  return (
    <PagedRail
      title={home.topTen}
      height={280}
      gap={8}
      inset={inset}
      backLabel={details.previous}
      forwardLabel={details.next}
      cards={items.slice(0, 10).map((item, index) => (
        <RankedPosterCard
          key={item.key}
          rank={index + 1}
          title={item.title}
          posterUrl={item.posterUrl ?? item.backdropUrl}
          {...actionsOf(item)}
        />
      ))}
    />
  );
});
