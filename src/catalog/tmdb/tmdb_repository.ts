/*
 * Turns requests about films and series into paths of the film database, sends them through one
 * client and gives the answers to parsers, so that callers get typed titles instead of JSON. The
 * language of the app goes along as a query. Details and seasons reject an id that can't be
 * parsed, while alternative titles and logos answer with something empty. Of all it fetches, the
 * class itself keeps just the seasons between calls.
 */
import type { Clock } from '../../core/environment/clock.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { listMember, objectsIn } from '../../platform/json/json_object.ts';
import { RecentAnswers } from '../../sources/adapters/recent_answers.ts';
import { type AlternativeTitles, fetchAlternativeTitles } from './alternative_titles.ts';
import { bestEffort } from './best_effort.ts';
import { homeCatalogOf } from './home_rows.ts';
import { isImdbId, type MediaKey, parseMediaKey } from './media_key.ts';
import {
  type DetailsAnswers,
  parseTmdbListItems,
  readEpisode,
  readMovieDetails,
  readSeriesDetails,
  seasonNumberIn,
} from './read_tmdb.ts';
import { bestLogoUrl } from './title_logo.ts';
import { type LanguageQuery, TmdbError, type TmdbProxyClient } from './tmdb_client.ts';
import type {
  HomeCatalog,
  TmdbListItem,
  TmdbMediaType,
  TmdbMovieDetails,
  TmdbSeasonEpisodes,
  TmdbSeriesDetails,
} from './tmdb_titles.ts';
import { fetchTrendingTitles } from './trending_titles.ts';

const MAX_FOUND = 40;
/**
 * Holds for seasons that list at least one episode; an empty one gets 0 instead.
 */
const SEASON_KEPT_MS = 900_000;

/** A title in the film database. Its id is a media key ("tv:1396") or bare: then it is a film's. */
export interface SeriesRef {
  readonly id: string;
  readonly idProvider: string;
}

export interface SeasonRef extends SeriesRef {
  readonly seasonNumber: number;
}

/**
 * Brings its own media type, which alternativeTitles puts in the path whatever type the id names.
 */
export interface TitleAliasKey extends SeriesRef {
  readonly mediaType: TmdbMediaType;
}

export interface TitleLogo {
  /** None when the title has no fitting one. */
  readonly url?: string;
}

/** What the film database tells of films and series, in the language of the app. */
export class TmdbRepository {
  private readonly seasons: RecentAnswers;

  constructor(
    private readonly client: TmdbProxyClient,
    clock?: Clock,
  ) {
    this.seasons = new RecentAnswers(clock);
  }

  async titleDetails(title: SeriesRef, locale: OrvyLocale): Promise<TmdbMovieDetails> {
    // The type in the key picks the path, so "tv:1396" asks tv/1396 and a series comes back in the
    // shape of a film's details.
    const { mediaType, id } = requireKey(title);
    return readMovieDetails(await this.fetchDetails(`${mediaType}/${id}`, locale));
  }

  async seriesDetails(series: SeriesRef, locale: OrvyLocale): Promise<TmdbSeriesDetails> {
    // The type in the key is ignored here: a bare "1396", otherwise a film's id, still asks
    // tv/1396.
    const { id } = requireKey(series);
    return readSeriesDetails(await this.fetchDetails(`tv/${id}`, locale));
  }

  /** Good for a quarter of an hour: whoever plays an episode wants to know what its page shows. */
  async seasonEpisodes(wanted: SeasonRef, locale: OrvyLocale): Promise<TmdbSeasonEpisodes> {
    const { id } = requireKey(wanted);
    // Serves as the request path and, with the locale, as the key of the kept answer: season 2 in
    // French is "tv/1396/season/2|fr". Without the locale, a change of language would show the old
    // texts.
    const path = `tv/${id}/season/${wanted.seasonNumber}`;
    const ask = async (): Promise<TmdbSeasonEpisodes> => {
      const season = await this.client.getJson(path, inLanguage(locale));
      // The number in the answer wins; the wanted one fills in when the answer has none.
      return {
        seasonNumber: seasonNumberIn(season) ?? wanted.seasonNumber,
        episodes: objectsIn(season, 'episodes').map(readEpisode),
      };
    };
    // The last argument sets how long an answer is good for. A season without episodes gets 0, so
    // that its empty list doesn't stand for a quarter of an hour.
    return this.seasons.get(`${path}|${locale}`, ask, ({ episodes }) =>
      episodes.length > 0 ? SEASON_KEPT_MS : 0,
    );
  }

  async alternativeTitles(
    { id, mediaType }: TitleAliasKey,
    locale: OrvyLocale,
  ): Promise<AlternativeTitles> {
    const key = parseMediaKey(id);
    // Without a usable id there is nothing more to fetch, so the empty list counts as complete.
    if (!key) return { titles: [], isComplete: true };
    return fetchAlternativeTitles(this.client, `${mediaType}/${key.id}`, inLanguage(locale));
  }

  /** None when the answer was lost on the way. */
  async selectTitleLogo(
    { id, idProvider }: SeriesRef,
    locale: OrvyLocale,
  ): Promise<TitleLogo | undefined> {
    const key = parseMediaKey(id, idProvider);
    // An empty object says for certain that there is no logo. It differs from undefined, which
    // bestEffort gives when the request failed.
    if (!key) return {};
    return bestEffort('tmdb_title_logo', { content_id: id }, async () => {
      // The images come attached to the title's own answer, which saves a second request. For
      // French the filter is "fr,en,null", where null stands for images without a language.
      const answer = await this.client.getJson(`${key.mediaType}/${key.id}`, {
        append_to_response: 'images',
        include_image_language: `${locale},en,null`,
      });
      return { url: bestLogoUrl(answer, locale) };
    });
  }

  /** Films and series for some words or an IMDb id. */
  async search(locale: OrvyLocale, text: string): Promise<TmdbListItem[]> {
    const query = text.trim();
    // Blank input is answered without a request.
    if (query === '') return [];
    return parseTmdbListItems(await this.find(query, locale), 'movie', MAX_FOUND);
  }

  /** What the home screen offers. */
  async homeCatalog(locale: OrvyLocale): Promise<HomeCatalog> {
    const trending = (kind: 'all' | TmdbMediaType) =>
      fetchTrendingTitles(this.client, kind, inLanguage(locale));
    // The three lists load at once. If the first page of one of them fails, the whole home catalog
    // fails; a second page may be missing.
    const [all, movies, series] = await Promise.all([
      trending('all'),
      trending('movie'),
      trending('tv'),
    ]);
    return homeCatalogOf({ all, movies, series });
  }

  private async fetchDetails(path: string, locale: OrvyLocale): Promise<DetailsAnswers> {
    // Details and credits must both arrive, or the call fails. The external ids may be lost and
    // are then undefined; they are asked for without a language.
    const [details, credits, externalIds] = await Promise.all([
      this.client.getJson(path, inLanguage(locale)),
      this.client.getJson(`${path}/credits`, inLanguage(locale)),
      bestEffort('tmdb_external_ids', { path }, () => this.client.getJson(`${path}/external_ids`)),
    ]);
    return { details, credits, externalIds };
  }

  private async find(query: string, locale: OrvyLocale): Promise<readonly unknown[]> {
    // An IMDb id is looked up directly instead of being searched as text. Films come before series
    // in the joined list, and other kinds of results are left out.
    if (isImdbId(query)) {
      const found = await this.client.getJson(`find/${query}`, {
        external_source: 'imdb_id',
        ...inLanguage(locale),
      });
      return [...listMember(found, 'movie_results'), ...listMember(found, 'tv_results')];
    }
    const found = await this.client.getJson('search/multi', {
      ...inLanguage(locale),
      include_adult: 'false',
      query,
    });
    return listMember(found, 'results');
  }
}

/** What can't be in the film database fails as if it had been asked. */
function requireKey({ id, idProvider }: SeriesRef): MediaKey {
  // Throws before a request is sent. As the callers are async, they pass it on as a rejected
  // promise, the way a failed request arrives.
  const key = parseMediaKey(id, idProvider);
  if (!key) throw new TmdbError('HTTP_404');
  return key;
}

function inLanguage(locale: OrvyLocale): LanguageQuery {
  // Only "fr" gives French; another locale falls back to American English.
  return { language: locale === 'fr' ? 'fr-FR' : 'en-US' };
}
