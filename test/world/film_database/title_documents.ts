/*
 * Shapes a DatabaseTitle into the documents that film_database.ts sends. listDocument is the base
 * that detailsDocument extends, and both get the names through nameOf. Ratings, running times,
 * months and casts are computed from the title's number, so a title looks the same in each answer;
 * the air dates of episodes move with the time passed in. Picture paths hold a kind and a number,
 * which film_pictures.ts reads back.
 */
import { type DatabaseTitle, genres } from './database_titles.ts';

const DAY_MS = 24 * 60 * 60 * 1000;
const CAST = [
  'Ada Quill',
  'Tomas Wren',
  'Inès Morland',
  'Bo Larkspur',
  'Mirela Stone',
  'Jonah Fennimore',
  'Sunniva Dale',
  'Père Anselme',
  'Odile Marsh',
  'Rufus Tallow',
  'Zélie Corvin',
  'Amos Penhallow',
];

/** What is asked in French is answered in French. */
export function nameOf({ title, frenchTitle }: DatabaseTitle, language: string | null): string {
  // An exact match: "fr" or no language at all gives the English name.
  return language === 'fr-FR' ? frenchTitle : title;
}

/** One title in a list. */
export function listDocument(title: DatabaseTitle, language: string | null): object {
  return {
    id: title.number,
    media_type: title.mediaType,
    adult: false,
    overview: overviewOf(title, language),
    poster_path: `/poster_${title.number}.jpg`,
    backdrop_path: `/backdrop_${title.number}.jpg`,
    vote_average: ratingOf(title),
    genre_ids: title.genreIds,
    ...named(title, language),
  };
}

export function detailsDocument(title: DatabaseTitle, language: string | null): object {
  // Takes the bare genre ids out, because the details list genres with their names instead.
  const { genre_ids: _, ...document } = listDocument(title, language) as Record<string, unknown>;
  // Spreading false adds nothing, so a film gets a runtime and a series its seasons. Film 411003
  // runs 88 + 18 = 106 minutes. The specials are left out of number_of_seasons: a series with
  // seasons [3, 2] counts 2 but lists three entries.
  return {
    ...document,
    genres: title.genreIds.map((id) => ({
      id,
      name: genres.get(id)?.[language === 'fr-FR' ? 1 : 0],
    })),
    ...(title.mediaType === 'movie' && { runtime: 88 + (title.number % 45) }),
    ...(title.mediaType === 'tv' && {
      number_of_seasons: title.seasons.length,
      seasons: [
        // Specials come first there, even where there are none yet.
        ...(title.seasons.length > 0
          ? [
              {
                season_number: 0,
                name: language === 'fr-FR' ? 'Épisodes spéciaux' : 'Specials',
                episode_count: 0,
              },
            ]
          : []),
        ...title.seasons.map((episodes, index) => ({
          season_number: index + 1,
          name: `${language === 'fr-FR' ? 'Saison' : 'Season'} ${index + 1}`,
          episode_count: episodes,
        })),
      ],
    }),
  };
}

export function creditsDocument({ number }: DatabaseTitle): object {
  // The same people, starting at another place: 411003 % 12 is 3, so Bo Larkspur comes first.
  const cast = CAST.map((_, index) => CAST[(index + number) % CAST.length]!);
  // Some entries lack a character or a picture, the first one both. A portrait is numbered by the
  // place in CAST, so a person keeps it from title to title.
  return {
    id: number,
    cast: cast.map((name, index) => ({
      name,
      character: index % 3 ? `The ${name.split(' ')[1]}` : '',
      profile_path: index % 4 ? `/portrait_${CAST.indexOf(name)}.jpg` : null,
    })),
    crew: [],
  };
}

/** Films have theirs under another name than series. */
export function alternativeTitlesDocument({ number, mediaType, frenchTitle }: DatabaseTitle) {
  const titles = [{ iso_3166_1: 'FR', title: frenchTitle, type: '' }];
  return { id: number, [mediaType === 'movie' ? 'titles' : 'results']: titles };
}

/** Most translations have a text only. */
export function translationsDocument({ number, mediaType, frenchTitle }: DatabaseTitle) {
  const name = mediaType === 'movie' ? 'title' : 'name';
  return {
    id: number,
    translations: [
      { iso_639_1: 'fr', name: 'Français', data: { [name]: frenchTitle, overview: 'Un phare.' } },
      {
        iso_639_1: 'de',
        name: 'Deutsch',
        data: { [name]: '', overview: 'Ein Licht und ein Weg.' },
      },
    ],
  };
}

/** An episode a week; the last one of a series comes out in a week. */
export function seasonDocument(title: DatabaseTitle, season: number, now: Date): object {
  const count = title.seasons[season - 1] ?? 0;
  const later = title.seasons.slice(season).reduce((sum, episodes) => sum + episodes, 0);
  return {
    season_number: season,
    episodes: Array.from({ length: count }, (_, index) => {
      // With seasons [3, 2], the first episode of season 1 came out 2 + 3 - 0 - 2 = 3 weeks ago.
      // Season 2 starts today, and its last episode gets -1, a week from now.
      const weeksAgo = later + count - index - 2;
      return {
        season_number: season,
        episode_number: index + 1,
        name: `The ${['First', 'Second', 'Third', 'Long', 'Low', 'Last'][index % 6]} Tide`,
        overview: 'Somebody comes back, and the lamp is out.',
        runtime: 42 + (index % 9),
        still_path: `/still_${title.number}_${season}_${index + 1}.jpg`,
        air_date: new Date(now.getTime() - weeksAgo * 7 * DAY_MS).toISOString().slice(0, 10),
      };
    }),
  };
}

/** Drawings, and one logo in a language that nobody here reads. */
export function imagesDocument({ number }: DatabaseTitle): object {
  // The English logo has the lowest vote, so choosing by vote alone would miss it.
  return {
    logos: [
      { file_path: `/logo_${number}.svg`, iso_639_1: 'fr', vote_average: 9 },
      { file_path: `/logo_${number}.png`, iso_639_1: 'en', vote_average: 5 },
      { file_path: `/logo_${number}_de.png`, iso_639_1: 'de', vote_average: 8 },
    ],
  };
}

function named(title: DatabaseTitle, language: string | null): object {
  const name = nameOf(title, language);
  // The month runs from 1 to 9, so the zero in front of it can be fixed.
  const date = `${title.year}-0${1 + (title.number % 9)}-14`;
  return title.mediaType === 'movie'
    ? { title: name, original_title: title.title, release_date: date }
    : { name, original_name: title.title, first_air_date: date };
}

function overviewOf({ year }: DatabaseTitle, language: string | null): string {
  return language === 'fr-FR'
    ? `En ${year}, sur une côte oubliée, une vieille lettre remet toute une ville en mouvement.`
    : `In ${year}, on a forgotten coast, an old letter sets a whole town moving again.`;
}

function ratingOf({ number }: DatabaseTitle): number {
  // From 5.5 to 9.4: number 411003 gives 5.8.
  return 5.5 + (number % 40) / 10;
}
