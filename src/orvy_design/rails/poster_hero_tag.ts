import type { Poster } from '../cards/poster_tile.tsx';

/** The same title may stand in several rails of a page, or twice in one. */
export function posterHeroTag(
  prefix: string | undefined,
  index: number,
  { key }: Poster,
): string | undefined {
  return prefix === undefined ? undefined : `orvy-hero-poster-${prefix}-${index}-${key}`;
}
