/** An addon as they are: more members than anybody reads, and some that are odd. */
export const eveningManifest = {
  id: 'test.evening',
  version: '1.2.0',
  name: 'Evening Films',
  description: null,
  resources: [
    'catalog',
    'meta',
    { name: 'stream', types: ['movie', 'series'], idPrefixes: ['tt'] },
    3,
  ],
  types: ['movie', 'series'],
  catalogs: [
    { type: 'movie', id: 'tonight', name: 'Tonight', extra: [{ name: 'skip' }] },
    { type: 'series', id: 'shows' },
  ],
  behaviorHints: { configurable: true },
};

/**
 * Bears streams for series alone. It has neither a description nor behaviorHints, and its list of
 * catalogues is empty, where the evening manifest has null, an object and two entries.
 */
export const morningManifest = {
  id: 'test.morning',
  version: '0.1.0',
  name: 'Morning Series',
  resources: ['stream'],
  types: ['series'],
  catalogs: [],
};

/**
 * The year comes in four shapes: a number, text, a range and a fraction. The third film has no
 * name and a null poster, and the last has an id without the tt that the evening manifest gives as
 * its prefix. A reader has to get through the whole list without losing the two good films at its
 * start.
 */
export const tonight = {
  metas: [
    {
      type: 'movie',
      id: 'tt1000001',
      name: 'The Long Harbour',
      year: 2019,
      imdbRating: '7.9',
      poster: 'https://image.tmdb.org/t/p/w342/poster_410019.jpg',
    },
    {
      type: 'movie',
      id: 'tt1000002',
      name: 'Meadow',
      year: '2016',
      genres: ['Drama'],
      poster: 'https://image.tmdb.org/t/p/w342/poster_410016.jpg',
    },
    { type: 'movie', id: 'tt1000003', year: '2019–2021', poster: null },
    { type: 'movie', id: 'local:4', name: 'Not a known film', year: 2019.5 },
  ],
  cacheMaxAge: 3600,
};

/**
 * The name goes beyond ASCII but stays within Latin-1, which the route that sends it in that
 * charset relies on. The id is the one that summer gives episodes for.
 */
export const shows = { metas: [{ type: 'series', id: 'tt2000001', name: 'Été' }] };

/** Addons tell more of some titles than their catalogues do. */
export const meadow = {
  meta: {
    id: 'tt1000002',
    type: 'movie',
    name: 'Meadow',
    description: 'A summer among the hay.',
    releaseInfo: '2016',
    runtime: '1h34min',
    imdbRating: 7.1,
    genres: ['Drama', 7],
    cast: ['Ada Quill', null],
  },
};

/** Two seasons and a special, in no order. */
export const summer = {
  meta: {
    id: 'tt2000001',
    type: 'series',
    name: 'Été',
    releaseInfo: '2022–',
    videos: [
      { id: 'tt2000001:2:1', season: 2, episode: 1, title: 'Back Again' },
      { id: 'tt2000001:0:1', season: 0, episode: 1, name: 'Before' },
      null,
      { id: 'tt2000001:1:2', season: 1, number: '2', title: 'The Rain' },
      {
        id: 'tt2000001:1:1',
        season: 1,
        episode: 1,
        title: 'The Heat',
        overview: 'Nobody sleeps.',
        released: '2022-06-21T20:00:00.000Z',
      },
    ],
  },
};

/** Only one of them can be played without further means. */
export function streamsOf(filmUrl: string): object {
  // The first stream has an infoHash and no address, and only the last carries filmUrl. Its size
  // agrees with its title: 1.4 times 1024 to the third power is about 1,503,238,553.
  return {
    streams: [
      { name: 'Evening\n4K', title: 'The.Long.Harbour.2160p', infoHash: 'a1b2', fileIdx: 0 },
      { name: 'Evening', url: '' },
      {
        name: 'Evening\n1080p',
        title: 'The.Long.Harbour.1080p.mkv\n1.4 GB',
        url: filmUrl,
        behaviorHints: { videoSize: 1_503_238_553, notWebReady: true },
      },
    ],
  };
}

/**
 * 604,800,000 milliseconds. Steps of this length keep the hour of the day, since UTC has no summer
 * time.
 */
const WEEK_MS = 7 * 24 * 60 * 60 * 1000;
/**
 * The Z fixes the moment whatever the time zone of the machine. Episode 1 has index 0 and airs at
 * just this time; episode 24 has index 23, so it airs 161 days later, on 2024-06-14 at 21:00 UTC.
 */
const FIRST_EVENING_MS = Date.parse('2024-01-05T21:00:00Z');

/** One season of 24 episodes, each a week after the one before, and a special. */
export const harbourSeries = {
  meta: {
    id: 'tt2000001',
    type: 'series',
    videos: [
      { id: 'tt2000001:0:1', season: 0, episode: 1, released: '2023-12-01T00:00:00.000Z' },
      null,
      ...Array.from({ length: 24 }, (_, index) => ({
        id: `tt2000001:1:${index + 1}`,
        season: 1,
        number: index + 1,
        firstAired: new Date(FIRST_EVENING_MS + index * WEEK_MS).toISOString(),
      })),
    ],
  },
};
