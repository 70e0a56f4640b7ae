/*
 * Picks titles like the one shown out of the rows of the home catalog, by its id and genres.
 */
import { useMemo } from 'react';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { homeCatalogProvider } from '../home/data/home_catalog.ts';
import { similarTitles } from './data/similar_titles.ts';
import type { DetailsModel } from './details_model.ts';

/** Comes by itself once the home has its rows. */
export function useSimilarTitles({ contentId, details }: DetailsModel): readonly TmdbListItem[] {
  const rows = useProvider(homeCatalogProvider, ({ value }) => value?.rows);
  const { genreIds } = details;
  // Worked out anew only when the rows, the title or its genres change; until the rows are there,
  // it searches an empty list.
  return useMemo(
    () => similarTitles(rows ?? [], { key: contentId, genreIds }),
    [rows, contentId, genreIds],
  );
}
