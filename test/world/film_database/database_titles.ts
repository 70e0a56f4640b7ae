/*
 * Builds the one list of titles that the film database and its pictures look things up in. Shared
 * films open it, then come series written out by hand, then invented films and series made from
 * two blocks of names. For the invented ones number, year, genres and seasons follow from the
 * place of a line in its block, so they are the same on each start. Trending and search show
 * titles in the order of the finished list.
 */
import { films, saltRoad, type SharedTitle } from '../titles.ts';

/** A title as the film database knows it, whether anybody has it or not. */
export interface DatabaseTitle extends Omit<SharedTitle, 'paths'> {
  readonly mediaType: 'movie' | 'tv';
  /**
   * Each id needs an entry in genres, since the details look the names up there.
   */
  readonly genreIds: readonly number[];
  /** How many episodes each season has. */
  readonly seasons: readonly number[];
}

/** In English and French. */
export const genres: ReadonlyMap<number, readonly [string, string]> = new Map([
  [12, ['Adventure', 'Aventure']],
  [18, ['Drama', 'Drame']],
  [35, ['Comedy', 'Comédie']],
  [53, ['Thriller', 'Thriller']],
  [99, ['Documentary', 'Documentaire']],
  [878, ['Science Fiction', 'Science-Fiction']],
  [9648, ['Mystery', 'Mystère']],
  [10759, ['Action & Adventure', 'Action & Adventure']],
]);

const FILM_GENRES = [12, 18, 35, 53, 99, 878];
const SERIES_GENRES = [18, 35, 9648, 10759];

/**
 * One title a line, English before the bar and French after it. The place of a line makes its
 * number, year and genres, so a line put in the middle changes those of the lines below it.
 */
const FILM_NAMES = `
  Nine Lanterns East|Neuf lanternes à l’est
  A Ladder for Odile|Une échelle pour Odile
  The Cartographer’s Umbrella|Le parapluie du cartographe
  Copper Rain|Pluie de cuivre
  Last Tram to Quillon|Dernier tram pour Quillon
  The Weight of Kites|Le poids des cerfs-volants
  Bellweather|Bellweather
  Three Clocks Slow|Trois horloges en retard
  The Orchard Signal|Le signal du verger
  Marzipan Heist|Casse au massepain
  Under Velvet Hill|Sous la colline de velours
  The Glass Ploughman|Le laboureur de verre
  Polar Tango|Tango polaire
  Seventeen Doors Down|Dix-sept portes plus bas
  The Moth Accountant|Le comptable des papillons
  Oslo Never Called|Oslo n’a jamais appelé
  Borrowed Thunder|Tonnerre d’emprunt
  The Quiet Volcano Club|Le club du volcan tranquille
  Paper Admiral|L’amiral de papier
  Night Bus to Saturn|Bus de nuit pour Saturne`;

const SERIES_NAMES = `
  The Ferrymen of Lorn Street|Les passeurs de la rue Lorn
  Dust & Daughters|Poussière et filles
  Inspector Plum Returns Late|L’inspecteur Prune rentre tard
  The Amber Exchange|La bourse d’ambre
  Cold Kitchen, Warm Knives|Cuisine froide, couteaux chauds
  Halfway to Vesper|À mi-chemin de Vesper
  The Tidewater Nine|Les neuf de Tidewater
  Mostly Harbourmasters|Surtout des capitaines de port
  Signal Box 12|Poste d’aiguillage 12
  The Beekeeper’s Alibi|L’alibi de l’apicultrice
  Low Season|Basse saison
  A Village Called Perhaps|Un village nommé Peut-être`;

/**
 * The last two digits of a number are the index, and databaseTitles sorts by them. Films stand
 * before series there and the sort is stable, so the order is film 0, series 0, film 1, series 1,
 * until the shorter list runs out. With more than 100 names those digits would start again.
 */
const otherFilms: readonly DatabaseTitle[] = named(FILM_NAMES).map((names, index) => ({
  number: 411_000 + index,
  imdbId: `tt411${String(index).padStart(4, '0')}`,
  ...names,
  year: 2025 - (index % 9),
  mediaType: 'movie',
  genreIds: genresFor(FILM_GENRES, index),
  seasons: [],
}));

/**
 * Index 5 gives 1 + 1 = 2 seasons, of 6 and 7 episodes. Seasons range from 1 to 4, their episodes
 * from 6 to 10.
 */
const otherSeries: readonly DatabaseTitle[] = named(SERIES_NAMES).map((names, index) => ({
  number: 421_000 + index,
  imdbId: `tt421${String(index).padStart(4, '0')}`,
  ...names,
  year: 2025 - (index % 6),
  mediaType: 'tv',
  genreIds: genresFor(SERIES_GENRES, index),
  seasons: Array.from({ length: 1 + (index % 4) }, (_, season) => 6 + ((index + season) % 5)),
}));

/** The most watched first: what the sources have, then films and series in turns. */
export const databaseTitles: readonly DatabaseTitle[] = [
  ...films.map((film, index) => ({
    ...film,
    mediaType: 'movie' as const,
    genreIds: genresFor(FILM_GENRES, index),
    seasons: [],
  })),
  { ...saltRoad, mediaType: 'tv', genreIds: [18, 9648], seasons: [3, 2] },
  {
    number: 420_001,
    imdbId: 'tt2000001',
    title: 'Summer Quay',
    frenchTitle: 'Été',
    year: 2024,
    mediaType: 'tv',
    genreIds: [18],
    // The public addon lists them as one season of 24.
    seasons: [12, 12],
  },
  {
    number: 420_101,
    imdbId: 'tt4200101',
    title: 'The Daily Tide',
    frenchTitle: 'La marée du jour',
    year: 2021,
    mediaType: 'tv',
    genreIds: [18, 35],
    seasons: [10, 1000],
  },
  {
    number: 420_102,
    imdbId: 'tt4200102',
    title: 'Harbour of Tomorrow',
    frenchTitle: 'Le port de demain',
    year: 2027,
    mediaType: 'tv',
    genreIds: [878, 18],
    // Announced, and nothing more.
    seasons: [],
  },
  ...[...otherFilms, ...otherSeries].toSorted((a, b) => (a.number % 100) - (b.number % 100)),
];

function named(lines: string): Pick<DatabaseTitle, 'title' | 'frenchTitle'>[] {
  // The outer trim drops the line break after the opening backtick, which would otherwise become a
  // title without a name.
  return lines
    .trim()
    .split('\n')
    .map((line) => {
      const [title = '', frenchTitle = ''] = line.trim().split('|');
      return { title, frenchTitle };
    });
}

/** Two neighbours, so that each genre has several titles. */
function genresFor(known: readonly number[], index: number): number[] {
  // The second index wraps around: index 5 of the six film genres gives 878 and 12.
  return [known[index % known.length]!, known[(index + 1) % known.length]!];
}
