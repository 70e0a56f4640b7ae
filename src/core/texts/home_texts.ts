/*
 * Holds the headings of the home page and its rows, the notices for a missing source, an empty
 * catalogue or a lost connection, and the short remarks on progress. Each entry is a pair with
 * English first and French second, or a function that returns one. Only minutesLeft chooses
 * between word forms; the rest is fixed wording or inserted strings.
 */
import type { Bilingual } from './text_table.ts';

/** The home page, and what tells of the app's state on every page of a TV. */
export const homeTexts = {
  offline: ['Offline. Trying again shortly.', 'Hors ligne. Nouvel essai dans un instant.'],
  sourceMovies: ['Movies from your sources', 'Films de tes sources'],
  sourceSeries: ['Series from your sources', 'Séries de tes sources'],
  noSource: ['No source configured', 'Aucune source configurée'],
  noSourceOnTv: [
    'No source configured · Settings › Sources',
    'Aucune source configurée · Réglages › Sources',
  ],
  setUpSources: ['Set up my sources', 'Configurer mes sources'],
  check: ['Check', 'Vérifier'],
  tagline: [
    'Find your content and streams in a premium interface.',
    'Retrouve tes contenus et tes flux dans une interface premium.',
  ],
  catalogFailed: ['Unable to load catalog', 'Impossible de charger le catalogue'],
  continueWatching: ['Continue watching', 'Continuer'],
  favorites: ['Favorites', 'Favoris'],
  topTen: ['Top 10 today', "Top 10 aujourd'hui"],
  trending: ['Trending', 'Tendances'],
  movies: ['Movies', 'Films'],
  series: ['Series', 'Séries'],
  titlesComing: [
    'Your films and series will appear here shortly.',
    'Tes films et tes séries apparaîtront ici sous peu.',
  ],
  noTitles: ['No films or series yet', 'Pas encore de films ni de séries'],
  channelsAreInLive: ['Your channels are in Live.', 'Tes chaînes sont dans Live.'],
  // "min" is the same in singular and plural, so English needs no choice. The French ending must
  // agree with the minutes: 1 gives "1 min restante", 2 gives "2 min restantes".
  minutesLeft: (minutes: number): Bilingual => [
    `${minutes} min left`,
    `${minutes} min ${minutes < 2 ? 'restante' : 'restantes'}`,
  ],
  // Both arguments go into both languages as they are, so they must come in the reader's language.
  // With anotherDevice and justNow of the same table, it reads "On another device · just now".
  onDevice: (device: string, when: string): Bilingual => [
    `On ${device} · ${when}`,
    `Sur ${device} · ${when}`,
  ],
  viewDetails: ['View details', 'Voir les détails'],
  anotherDevice: ['another device', 'un autre appareil'],
  justNow: ['just now', "à l'instant"],
} as const;
