/*
 * Turns one list item into a SearchResultCard with a label for the focus, a subtitle joined from
 * its parts, a poster or a letter in its place, and a badge for what the user's sources have. It
 * keeps no state, and a press goes straight to onTap.
 */
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { formatOneDecimal } from '../../../core/texts/format_one_decimal.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { SearchResultCard } from '../../../orvy_design/cards/search_result_card.tsx';
import { searchResultSubtitle } from '../../titles/search_result_subtitle.ts';
import { InCatalogBadge } from '../in_catalog_badge.tsx';
import { charactersOf } from '../typed_text.ts';
import styles from './tv_search_page.module.css';

interface TvSearchResultCardProps {
  readonly item: TmdbListItem;
  /** Of the user's own sources; none when they don't have it. */
  readonly languageCodes?: ReadonlySet<string> | undefined;
  readonly onTap: () => void;
}

/**
 * An empty set of languages still brings the badge; only a missing one leaves it out.
 */
export function TvSearchResultCard({ item, languageCodes, onTap }: TvSearchResultCardProps) {
  const texts = useTexts();
  // A rating of 0 or none is falsy, so the subtitle drops it together with its dot.
  const rating = item.rating && `★ ${formatOneDecimal(item.rating, texts.localeName)}`;
  // Used both without a poster and when one fails to load; an empty title gives "?".
  const placeholder = (
    <div className={styles.placeholder}>{charactersOf(item.title)[0] ?? '?'}</div>
  );
  return (
    <SearchResultCard
      label={`search:${item.key}`}
      title={item.title}
      subtitle={[searchResultSubtitle(texts, item), rating].filter(Boolean).join(' · ')}
      artwork={
        item.posterUrl && (
          <NetworkArtwork url={item.posterUrl} fadeInMs={120} errorView={placeholder} />
        )
      }
      placeholder={placeholder}
      overlay={
        languageCodes && (
          <div className={styles.badge}>
            <InCatalogBadge languageCodes={languageCodes} />
          </div>
        )
      }
      onSelect={onTap}
    />
  );
}
