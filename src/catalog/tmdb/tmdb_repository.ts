import { isTimeout } from '../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../core/reporting/network_failure.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { isJsonObject, type JsonObject, listMember } from '../../platform/json/json_object.ts';
import { homeCatalogOf } from './home_rows.ts';
import { type MediaKey, parseMediaKey } from './media_key.ts';
import {
  type DetailsAnswers,
  firstText,
  objectsIn,
  parseTmdbListItems,
  readEpisode,
  readMovieDetails,
  readSeriesDetails,
  seasonNumberIn,
} from './read_tmdb.ts';
import { bestLogoUrl } from './title_logo.ts';
import { TmdbError, type TmdbProxyClient } from './tmdb_client.ts';
import type {
  HomeCatalog,
  TmdbListItem,
  TmdbMediaType,
  TmdbMovieDetails,
  TmdbSeasonEpisodes,
  TmdbSeriesDetails,
} from './tmdb_titles.ts';

const MAX_FOUND = 40;
const PAGE_SIZE = 20;
const IMDB_ID = /^tt\d+$/;

/** A title in the film database. Its id is a media key ("tv:1396") or bare: then it is a film's. */
export interface SeriesRef {
  readonly id: string;
  readonly idProvider: string;
}

export interface SeasonRef extends SeriesRef {
  readonly seasonNumber: number;
}

export interface TitleAliasKey extends SeriesRef {
  readonly mediaType: TmdbMediaType;
}

export interface AlternativeTitles {
  readonly titles: readonly string[];
  /** Whether nothing was lost on the way. */
  readonly isComplete: boolean;
}

/** What the film database tells of films and series, in the language of the app. */
export class TmdbRepository {
  constructor(private readonly client: TmdbProxyClient) {}

  async titleDetails(title: SeriesRef, locale: OrvyLocale): Promise<TmdbMovieDetails> {
    const { mediaType, id } = requireKey(title);
    return readMovieDetails(await this.fetchDetails(`${mediaType}/${id}`, locale));
  }

  async seriesDetails(series: SeriesRef, locale: OrvyLocale): Promise<TmdbSeriesDetails> {
    const { id } = requireKey(series);
    return readSeriesDetails(await this.fetchDetails(`tv/${id}`, locale));
  }

  async seasonEpisodes(wanted: SeasonRef, locale: OrvyLocale): Promise<TmdbSeasonEpisodes> {
    const { id } = requireKey(wanted);
    const path = `tv/${id}/season/${wanted.seasonNumber}`;
    const season = await this.client.getJson(path, inLanguage(locale));
    return {
      seasonNumber: seasonNumberIn(season) ?? wanted.seasonNumber,
      episodes: objectsIn(season, 'episodes').map(readEpisode),
    };
  }

  /** All names of a title, translated ones too. What is lost on the way is missing, and never an error. */
  async alternativeTitles(
    { id, mediaType }: TitleAliasKey,
    locale: OrvyLocale,
  ): Promise<AlternativeTitles> {
    const key = parseMediaKey(id);
    if (!key) return { titles: [], isComplete: true };
    const path = `${mediaType}/${key.id}`;
    const lists = await Promise.all([
      this.collectAliases(`${path}/alternative_titles`, locale),
      this.collectTranslations(`${path}/translations`),
    ]);
    return {
      titles: [...new Set(lists.flatMap((titles) => titles ?? []))],
      isComplete: lists.every((titles) => titles !== undefined),
    };
  }

  /** None when there is no fitting one, or when it can't be asked for. */
  async selectTitleLogo(
    { id, idProvider }: SeriesRef,
    locale: OrvyLocale,
  ): Promise<string | undefined> {
    const key = parseMediaKey(id, idProvider);
    if (!key) return undefined;
    return bestEffort('tmdb_title_logo', { content_id: id }, async () => {
      const answer = await this.client.getJson(`${key.mediaType}/${key.id}`, {
        append_to_response: 'images',
        include_image_language: `${locale},en,null`,
      });
      return bestLogoUrl(answer, locale);
    });
  }

  /** Films and series for some words or an IMDb id. */
  async search(locale: OrvyLocale, text: string): Promise<TmdbListItem[]> {
    const query = text.trim();
    if (query === '') return [];
    return parseTmdbListItems(await this.find(query, locale), 'movie', MAX_FOUND);
  }

  /** What the home screen offers, from the titles watched most this week. */
  async homeCatalog(locale: OrvyLocale): Promise<HomeCatalog> {
    const [all, movies, series] = await Promise.all([
      this.trending('all', 'movie', locale),
      this.trending('movie', 'movie', locale),
      this.trending('tv', 'tv', locale),
    ]);
    return homeCatalogOf({ all, movies, series });
  }

  private async fetchDetails(path: string, locale: OrvyLocale): Promise<DetailsAnswers> {
    const [details, credits, externalIds] = await Promise.all([
      this.client.getJson(path, inLanguage(locale)),
      this.client.getJson(`${path}/credits`, inLanguage(locale)),
      bestEffort('tmdb_external_ids', { path }, () => this.client.getJson(`${path}/external_ids`)),
    ]);
    return { details, credits, externalIds };
  }

  private collectAliases(path: string, locale: OrvyLocale): Promise<string[] | undefined> {
    return bestEffort('tmdb_collect_aliases', { path }, async () => {
      const answer = await this.client.getJson(path, inLanguage(locale));
      // Films have them under another name than series.
      const titles = [...objectsIn(answer, 'titles'), ...objectsIn(answer, 'results')];
      return textsOf(titles, 'title', 'name', 'iso_3166_1');
    });
  }

  private collectTranslations(path: string): Promise<string[] | undefined> {
    return bestEffort('tmdb_collect_translations', { path }, async () => {
      const translations = objectsIn(await this.client.getJson(path), 'translations');
      const translated = translations.map(({ data }) => data).filter(isJsonObject);
      return textsOf(translated, 'title', 'name', 'overview');
    });
  }

  private async find(query: string, locale: OrvyLocale): Promise<readonly unknown[]> {
    if (IMDB_ID.test(query)) {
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

  /** Two pages; the second one may be missing. */
  private async trending(
    kind: 'all' | TmdbMediaType,
    defaultType: TmdbMediaType,
    locale: OrvyLocale,
  ): Promise<TmdbListItem[]> {
    const path = `trending/${kind}/week`;
    const query = inLanguage(locale);
    const pages = await Promise.all([
      this.client.getJson(path, query),
      this.fetchOptionalPage(path, { ...query, page: '2' }),
    ]);
    return pages.flatMap((page) =>
      parseTmdbListItems(listMember(page, 'results'), defaultType, PAGE_SIZE),
    );
  }

  private async fetchOptionalPage(
    path: string,
    query: Readonly<Record<string, string>>,
  ): Promise<JsonObject> {
    const page = bestEffort('tmdb_optional_page', { path }, async () => {
      try {
        return await this.client.getJson(path, query);
      } catch (error) {
        // A slow or lost network is nothing to report.
        if (isTimeout(error) || isConnectionError(error)) return {};
        throw error;
      }
    });
    return (await page) ?? {};
  }
}

/** What can't be in the film database fails as if it had been asked. */
function requireKey({ id, idProvider }: SeriesRef): MediaKey {
  const key = parseMediaKey(id, idProvider);
  if (!key) throw new TmdbError('HTTP_404');
  return key;
}

function inLanguage(locale: OrvyLocale) {
  return { language: locale === 'fr' ? 'fr-FR' : 'en-US' };
}

/** None when the work fails, which is reported. */
async function bestEffort<Result>(
  origin: string,
  extras: Readonly<Record<string, unknown>>,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await work();
  } catch (error) {
    reportHandledError(error, {
      tags: { error_origin: origin },
      extras: { ...extras, best_effort: true },
    });
    return undefined;
  }
}

/** Of each object the first of these members that is there. */
function textsOf(objects: readonly JsonObject[], ...names: readonly string[]): string[] {
  return objects.map((object) => firstText(object, ...names)?.trim() ?? '').filter(Boolean);
}
