import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';

/** "Movie · 2021": the line below a title on its card. */
export function searchResultSubtitle(
  { titles }: OrvyL10n,
  { mediaType, year }: Pick<TmdbListItem, 'mediaType' | 'year'>,
): string {
  const kind = mediaType === 'tv' ? titles.series : titles.movie;
  return [kind, year].filter(Boolean).join(' · ');
}
