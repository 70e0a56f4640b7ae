/** A title that the film database, the panel, the playlist and the addons all have, each in its way. */
export interface SharedTitle {
  /** In the film database; the panel gives it too. */
  readonly number: number;
  /** What addons are asked for. */
  readonly imdbId: string;
  readonly title: string;
  readonly frenchTitle: string;
  readonly year: number;
  /** Where its streams lie on the media server. */
  readonly paths: readonly string[];
}

export const films: readonly SharedTitle[] = [
  {
    number: 410_021,
    imdbId: 'tt4100021',
    title: 'The Lamp at Grey Point',
    frenchTitle: 'La lampe de la pointe grise',
    year: 2021,
    paths: ['/movie/film.mkv'],
  },
  {
    number: 410_019,
    imdbId: 'tt1000001',
    title: 'The Long Harbour',
    frenchTitle: 'Le long port',
    year: 2019,
    paths: ['/movie/long_harbour.mkv'],
  },
  {
    number: 410_016,
    imdbId: 'tt1000002',
    title: 'Meadow',
    frenchTitle: 'La prairie',
    year: 2016,
    paths: ['/movie/meadow.mkv'],
  },
  {
    number: 410_023,
    imdbId: 'tt4100023',
    title: 'The Winter Ferryman',
    frenchTitle: 'Le passeur d’hiver',
    year: 2023,
    paths: ['/movie/winter_ferryman.mkv'],
  },
];

/** With the streams of its first episodes. */
export const saltRoad: SharedTitle = {
  number: 420_024,
  imdbId: 'tt4200024',
  title: 'Salt Road',
  frenchTitle: 'La route du sel',
  year: 2024,
  paths: ['/series/salt_road_1.mkv', '/series/salt_road_2.mkv'],
};
