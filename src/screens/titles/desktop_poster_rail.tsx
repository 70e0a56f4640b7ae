/*
 * Lays out titles as poster cards in a rail that is paged with a back and a forward button. It is
 * memoized, so a parent that renders again with the same title, inset and items array doesn't
 * render the cards anew.
 */
import { memo } from 'react';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { PosterCard } from '../../orvy_design/cards/poster_card.tsx';
import { PagedRail } from '../../orvy_design/rails/paged_rail.tsx';
import { searchResultSubtitle } from './search_result_subtitle.ts';
import { useTitleCard } from './use_title_card.ts';

interface DesktopPosterRailProps {
  readonly title: string;
  readonly items: readonly TmdbListItem[];
  /** Left and right, in logical pixels. */
  readonly inset: number;
}

/** A row of titles for the mouse. */
export const DesktopPosterRail = memo(function DesktopPosterRail(props: DesktopPosterRailProps) {
  const { title, items, inset } = props;
  const texts = useTexts();
  // The hook runs once per render and returns a function, which can then be called for each item
  // inside the map, where a hook couldn't be.
  const actionsOf = useTitleCard();
  return (
    <PagedRail
      title={title}
      height={344}
      gap={16}
      inset={inset}
      backLabel={texts.details.previous}
      forwardLabel={texts.details.next}
      cards={items.map((item) => (
        <PosterCard
          key={item.key}
          title={item.title}
          posterUrl={item.posterUrl ?? item.backdropUrl}
          subtitle={searchResultSubtitle(texts, item)}
          width={176}
          {...actionsOf(item)}
        />
      ))}
    />
  );
});
