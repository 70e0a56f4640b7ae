import type { TmdbMovieDetails, TmdbSeriesDetails } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';

export const MAX_GENRES = 2;
const MAX_LINE_LENGTH = 54;
/** A line may end with the dot, but not begin with it. */
const SEPARATOR = '\u00A0\u00A0·  ';

export function releaseYearOf(date = ''): string | undefined {
  const year = date.trim().slice(0, 4);
  return /^\d{4}$/.test(year) ? year : undefined;
}

/** "45 min" or "2h05". */
export function formatRuntime(minutes = 0): string | undefined {
  if (minutes <= 0) return undefined;
  if (minutes < 60) return `${minutes} min`;
  return `${Math.floor(minutes / 60)}h${String(minutes % 60).padStart(2, '0')}`;
}

export function seasonCountOf(
  { seasonCount, seasons }: TmdbSeriesDetails,
  { details }: OrvyL10n,
): string | undefined {
  const count = seasonCount ?? seasons.length;
  return Number.isInteger(count) && count > 0 ? details.seasonCount(count) : undefined;
}

/** What a header says of a film: its kind first. */
export function movieFacts(movie: TmdbMovieDetails, { titles }: OrvyL10n): string[] {
  const facts = [
    titles.movie,
    releaseYearOf(movie.releaseDate),
    formatRuntime(movie.runtimeMinutes),
  ];
  return facts.filter((fact) => fact !== undefined);
}

export function seriesFacts(series: TmdbSeriesDetails, texts: OrvyL10n): string[] {
  const facts = [
    texts.titles.series,
    releaseYearOf(series.firstAirDate),
    seasonCountOf(series, texts),
  ];
  return facts.filter((fact) => fact !== undefined);
}

interface MetaFacts {
  readonly date: string | undefined;
  readonly runtimeMinutes?: number | undefined;
  readonly seasonCount?: string | undefined;
  readonly genres: readonly string[];
}

/** What a phone says of a title, in few words. */
export function detailsMetaLine({ date, runtimeMinutes, seasonCount, genres }: MetaFacts): string {
  const parts = [releaseYearOf(date), formatRuntime(runtimeMinutes), seasonCount]
    .filter((part) => part?.trim())
    .map((part) => keepTogether(part!));
  const named = genres.filter((genre) => genre.trim()).slice(0, MAX_GENRES);
  for (const [index, genre] of named.entries()) {
    const longer = [...parts, keepTogether(genre)];
    if (index > 0 && longer.join(SEPARATOR).length > MAX_LINE_LENGTH) break;
    parts.push(keepTogether(genre));
  }
  return parts.join(SEPARATOR);
}

/** A line never breaks inside of what this made. */
function keepTogether(text: string): string {
  return text.trim().replaceAll(' ', '\u00A0').replaceAll('-', '-\u2060');
}

/** What stands beside a film's streams on a TV. */
export function watchPageMeta({ runtimeMinutes = 0, genres }: TmdbMovieDetails): string {
  const runtime = runtimeMinutes > 0 ? [`${runtimeMinutes} min`] : [];
  return [...runtime, ...genres.slice(0, MAX_GENRES)].join(' • ');
}
