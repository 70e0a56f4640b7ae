/*
 * Shows one section of found titles, as films or as series, and opens the one that is pressed. The
 * section draws a growing part of the list and picks the card by surface: a poster card with more
 * actions on a desktop, a plain tile elsewhere. Both cards mark titles that a source of the user
 * has, and both open a result through the same hook.
 */
import type { ScoredSearchItem } from '../../catalog/search/source_availability.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { CardImageSlot } from '../../orvy_design/cards/card_image_slot.tsx';
import { PosterCard } from '../../orvy_design/cards/poster_card.tsx';
import { useGrowingCount } from '../../orvy_design/cards/use_growing_count.ts';
import { usePage } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { openSearchResult } from '../titles/open_search_result.ts';
import { searchResultSubtitle } from '../titles/search_result_subtitle.ts';
import { useTitleCard } from '../titles/use_title_card.ts';
import { InCatalogBadge } from './in_catalog_badge.tsx';
import styles from './search_page.module.css';
import { useCardKeys } from './use_card_keys.ts';

interface SearchTitlesProps {
  readonly title: string;
  readonly found: readonly ScoredSearchItem[];
  readonly surface: AppSurface;
}

/** The films, or the series, that a search found. */
export function SearchTitles({ title, found, surface }: SearchTitlesProps) {
  // Only the first cards are drawn, and the count grows as the marker behind them, which carries
  // the end ref, comes near. Both hooks must stay above the early return, since React needs the
  // same hooks on each render.
  const { count, end } = useGrowingCount(found.length, 'vertical');
  // Made for the whole list, not for the drawn part. As the slice starts at the front, an index
  // means the same result in both.
  const keys = useCardKeys(found);
  // An empty half leaves no heading behind, so a search that found only films shows no section for
  // series.
  if (found.length === 0) return null;
  const Card = surface === 'desktop' ? SearchPosterCard : SearchResultTile;
  return (
    <section className={styles.section}>
      <h2 className={styles.sectionTitle}>{title}</h2>
      <div className={styles.cards}>
        {found.slice(0, count).map((result, index) => (
          <div key={keys[index]} className={styles.card}>
            <Card result={result} />
          </div>
        ))}
      </div>
      <div ref={end} />
    </section>
  );
}

interface CardProps {
  readonly result: ScoredSearchItem;
}

/**
 * The badge lies over the picture as a sibling, and appears once at least one local copy is
 * counted.
 */
function SearchResultTile({ result }: CardProps) {
  const { title, posterUrl, rating, year } = result.item;
  const open = useOpenSearchResult();
  return (
    <div className={styles.tile}>
      <CardImageSlot {...{ title, posterUrl, rating, year }} onTap={() => open(result)} />
      {result.localCount > 0 && (
        <div className={styles.tileBadge}>
          <InCatalogBadge languageCodes={result.languageCodes} />
        </div>
      )}
    </div>
  );
}

function SearchPosterCard({ result }: CardProps) {
  const texts = useTexts();
  const actionsOf = useTitleCard();
  const open = useOpenSearchResult();
  const { item, localCount, languageCodes } = result;
  // What only a source has can't be a favourite, and nobody else tells more of it.
  const { onSecondaryPress, onHighlightChanged } = item.provider === 'local' ? {} : actionsOf(item);
  // A backdrop stands in for a missing poster. For a local title both handlers are undefined, so
  // the card offers a tap alone.
  return (
    <PosterCard
      title={item.title}
      posterUrl={item.posterUrl ?? item.backdropUrl}
      subtitle={searchResultSubtitle(texts, item)}
      width={176}
      badge={localCount > 0 && <InCatalogBadge languageCodes={languageCodes} />}
      onTap={() => open(result)}
      {...{ onSecondaryPress, onHighlightChanged }}
    />
  );
}

/**
 * Gives the cards their press handler; providers and page are read while rendering, as hooks can't
 * be called on a press.
 */
export function useOpenSearchResult(): (result: ScoredSearchItem) => void {
  const providers = useProviders();
  const page = usePage();
  // Without a page there is nowhere to open the result, and the press does nothing.
  return (result) => page && openSearchResult(providers, page, result);
}
