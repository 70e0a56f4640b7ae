import { useState } from 'react';
import type { TmdbSeason } from '../../../catalog/tmdb/tmdb_titles.ts';

/**
 * The season whose episodes are shown: at first the preferred one, as soon as that is known, and then the
 * one that people choose. None before.
 */
export function useSelectedSeason(
  seasons: readonly TmdbSeason[],
  preferred: number | undefined,
): [selected: number | undefined, select: (seasonNumber: number) => void] {
  const [chosen, setChosen] = useState<number>();
  // Going on to the next season must not turn the page under somebody's hands.
  if (chosen === undefined && preferred !== undefined && seasons.length > 0) setChosen(preferred);
  const isThere = seasons.some(({ seasonNumber }) => seasonNumber === chosen);
  const selected = chosen === undefined || isThere ? chosen : seasons[0]?.seasonNumber;
  return [selected, setChosen];
}
