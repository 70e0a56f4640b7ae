import type { HomeRow } from '../../catalog/tmdb/tmdb_titles.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';

const GENRE = 'genre:';

/** Rows of the film database are named in the language of the app; others bring their titles. */
export function homeRowTitle({ home, genres }: OrvyL10n, { id, title }: HomeRow): string {
  const names: Readonly<Record<string, string | undefined>> = genres;
  if (id.startsWith(GENRE)) return names[id.slice(GENRE.length)] ?? title;
  if (id === 'trending' || id === 'movies' || id === 'series') return home[id];
  return title;
}
