/*
 * Answers the backend's "/tmdb/" paths from databaseTitles. The routes lead to handlers that pick
 * titles by path and query, and the builders in title_documents.ts shape what is sent, in the
 * language the query names. A title or part that isn't there ends in the shared UNKNOWN answer.
 * The handlers keep nothing between requests; what lasts is the trouble that "/films" sets for the
 * "/tmdb/" paths.
 */
import { jsonAnswer } from '../backend/answers.ts';
import type { Answer, ReceivedRequest, StandInServer, Trouble } from '../stand_in_server.ts';
import { databaseTitles, type DatabaseTitle } from './database_titles.ts';
import {
  alternativeTitlesDocument,
  creditsDocument,
  detailsDocument,
  imagesDocument,
  listDocument,
  seasonDocument,
  translationsDocument,
} from './title_documents.ts';

const PAGE_SIZE = 20;
/**
 * Leads the results of each search, so whoever reads them must cope with an entry that is neither
 * film nor series.
 */
const SOMEBODY = { id: 77, media_type: 'person', name: 'Ada Quill', known_for: [] };
const UNKNOWN = jsonAnswer(
  { success: false, status_code: 34, status_message: 'The resource could not be found.' },
  404,
);

/**
 * "well" has no trouble but still needs its entry, because the answer of "/films" lists these
 * names as the choices.
 */
const MOODS: Readonly<Record<string, Trouble | undefined>> = {
  well: undefined,
  slow: { delayMs: 6000 },
  silent: { delayMs: 60 * 60 * 1000 },
  failing: { answer: { status: 503 } },
};

/** The film database as the backend hands it on: below "/tmdb/", in its own form. */
export function serveFilmDatabase(backend: StandInServer): void {
  let recover = (): void => undefined;
  backend
    // For whoever tries Orvy out: "/films?well", "/films?slow" and so on.
    .serve('/films', ({ query }) => {
      const [mood = ''] = query.keys();
      const trouble = MOODS[mood];
      // The old trouble must go first: once recover is overwritten, nothing here could end it.
      // After "well" the old function stays in place and is called again next time, so it must
      // bear that.
      recover();
      if (trouble) recover = backend.disturb(/^\/tmdb\//, trouble);
      return {
        body: `The film database is ${mood}. It can be ${Object.keys(MOODS).join(', ')}.\n`,
      };
    })
    .serve(/^\/tmdb\/trending\/(all|movie|tv)\/week$/, trendingAnswer)
    .serve('/tmdb/search/multi', searchAnswer)
    .serve(/^\/tmdb\/find\/tt\d+$/, findAnswer)
    .serve(/^\/tmdb\/(movie|tv)\/\d+(\/|$)/, titleAnswer)
    .serve(/^\/tmdb\//, UNKNOWN);
}

function trendingAnswer({ path, query }: ReceivedRequest): Answer {
  const kind = path.split('/')[3];
  const page = Number(query.get('page') ?? 1);
  const titles = databaseTitles.filter(({ mediaType }) => kind === 'all' || kind === mediaType);
  // Pages count from 1: page 2 takes the titles at 20 to 39, and a page past the end is an empty
  // list.
  const shown = titles.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE);
  return jsonAnswer({ page, results: listed(shown, query) });
}

function searchAnswer({ query }: ReceivedRequest): Answer {
  const words = query.get('query')?.toLowerCase() ?? '';
  // The line break keeps words from matching across the end of one name and the start of the
  // other. An empty query fits all titles.
  const found = databaseTitles.filter(({ title, frenchTitle }) =>
    `${title}\n${frenchTitle}`.toLowerCase().includes(words),
  );
  return jsonAnswer({ page: 1, results: [SOMEBODY, ...listed(found, query)] });
}

function findAnswer({ path, query }: ReceivedRequest): Answer {
  const found = databaseTitles.filter(({ imdbId }) => path.endsWith(`/${imdbId}`));
  const ofType = (type: string) => found.filter(({ mediaType }) => mediaType === type);
  return jsonAnswer({
    movie_results: listed(ofType('movie'), query),
    tv_results: listed(ofType('tv'), query),
    person_results: [],
  });
}

function titleAnswer({ path, query }: ReceivedRequest): Answer {
  // "/tmdb/tv/420001/season/2" gives "tv", "420001", "season" and "2". Without that last piece the
  // season becomes NaN, which fails the comparison in documentOf.
  const [, , kind, number, part, season] = path.split('/');
  const title = databaseTitles.find(
    (known) => known.mediaType === kind && known.number === Number(number),
  );
  const document = title && documentOf(title, { part, season: Number(season), query });
  return document ? jsonAnswer(document) : UNKNOWN;
}

interface WantedPart {
  readonly part: string | undefined;
  readonly season: number;
  readonly query: URLSearchParams;
}

function documentOf(title: DatabaseTitle, { part, season, query }: WantedPart): object | undefined {
  const language = query.get('language');
  switch (part) {
    case undefined:
      return {
        ...detailsDocument(title, language),
        ...(query.get('append_to_response') === 'images' && { images: imagesDocument(title) }),
      };
    case 'credits':
      return creditsDocument(title);
    case 'external_ids':
      return { id: title.number, imdb_id: title.imdbId, wikidata_id: null };
    case 'alternative_titles':
      return alternativeTitlesDocument(title);
    case 'translations':
      return translationsDocument(title);
    case 'season':
      // Season 0 passes and comes out without episodes, just as the details give the specials
      // none. Air dates count from the moment of the request.
      return season <= title.seasons.length ? seasonDocument(title, season, new Date()) : undefined;
    default:
      return undefined;
  }
}

function listed(titles: readonly DatabaseTitle[], query: URLSearchParams): object[] {
  return titles.map((title) => listDocument(title, query.get('language')));
}
