import type { ReactNode } from 'react';
import type { TmdbTitleDetails } from '../../catalog/tmdb/tmdb_titles.ts';

/** What a page shows of its title, and what can be done there; each surface lays it out in its way. */
export interface DetailsModel {
  readonly contentId: string;
  readonly title: string;
  readonly details: TmdbTitleDetails;
  /** Its kind first. */
  readonly facts: readonly string[];
  readonly logo: { readonly url: string | undefined; readonly isPending: boolean };
  readonly playButton: ReactNode;
  readonly actions: DetailsActions;
}

export interface DetailsActions {
  readonly showSources: () => void;
  readonly isFavorite: boolean;
  /** None where there is no server for accounts, nor for guests on a TV. */
  readonly toggleFavorite: (() => void) | undefined;
  /** Only of what was seen to its end. */
  readonly watchAgain: (() => void) | undefined;
  /** Only of what was begun. */
  readonly clearProgress: (() => void) | undefined;
}
