/*
 * Gives the pages of films and series their headings, buttons and season labels, as pairs with
 * English first and French second. Only the season texts depend on a number.
 */
import type { Bilingual } from './text_table.ts';

/** The pages of films and series. */
export const detailsTexts = {
  overview: ['Overview', 'Synopsis'],
  readMore: ['Read more', 'Lire la suite'],
  readLess: ['Read less', 'Réduire'],
  cast: ['Cast', 'Casting'],
  similarTitles: ['More like this', 'Dans le même genre'],
  moreOptions: ['More options', "Plus d'options"],
  watchAgain: ['Watch again from the start', 'Revoir depuis le début'],
  movieUnavailable: ['Details unavailable', 'Détails indisponibles'],
  seriesUnavailable: ['Series unavailable', 'Série indisponible'],
  // French keeps the singular below 2, so 0 gives "0 seasons" but "0 saison"; from 2 on both are
  // plural.
  seasonCount: (count: number): Bilingual => [
    `${count} ${count === 1 ? 'season' : 'seasons'}`,
    `${count} ${count < 2 ? 'saison' : 'saisons'}`,
  ],
  season: (number: number): Bilingual => [`Season ${number}`, `Saison ${number}`],
  previous: ['Previous', 'Précédent'],
  next: ['Next', 'Suivant'],
} as const;
