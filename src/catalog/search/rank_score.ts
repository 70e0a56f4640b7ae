import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';

export interface SearchQuery {
  /** Normalised. */
  readonly text: string;
  readonly year?: number;
}

export const SearchQuery = {
  parse(typed: string): SearchQuery {
    return { text: normalizeTitle(typed), year: parseReleaseYear(typed) };
  },
};

export interface RankedTitle {
  /** Normalised. Any but the first, which is shown, counts a point less. */
  readonly names: readonly string[];
  readonly year?: number;
  /** Some source has it. */
  readonly isLocal: boolean;
  readonly isInPreferredLanguage: boolean;
  /** What the film database finds has the words, maybe in a name that it doesn't tell. */
  readonly atLeast?: number;
  /** In the answer of the film database; what only sources have comes behind it. */
  readonly position: number;
}

/** How well a title answers a search; the highest comes first. */
export function rankScore(
  { text, year }: SearchQuery,
  { names, atLeast = 0, ...title }: RankedTitle,
): number {
  const points = names.map((name, place) => likeness(name, text) - Number(place > 0));
  return (
    Math.max(atLeast, ...points) +
    (title.isLocal ? 18 : 0) +
    (year === undefined || title.year === undefined ? 0 : year === title.year ? 12 : -8) +
    (title.isInPreferredLanguage ? 6 : 0) -
    title.position / 100
  );
}

function likeness(title: string, text: string): number {
  if (title === text) return 100;
  if (title.startsWith(`${text} `)) return 85;
  if (title.includes(text)) return 75;
  return hasWords(title, text) ? 65 : 50;
}

/** Whether a normalised title has a text in it, or all its words in any order. */
export function hasWords(title: string, text: string): boolean {
  if (title.includes(text)) return true;
  const words = new Set(title.split(' '));
  return text.split(' ').every((word) => words.has(word));
}
