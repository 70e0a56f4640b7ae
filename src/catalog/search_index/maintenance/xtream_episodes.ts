import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import type { AdapterHost } from '../../../sources/adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../../sources/adapters/source_request_options.ts';
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import type { SourceConfig } from '../../../sources/records/source_config.ts';
import {
  parseExternalIds,
  protocolOfExtension,
  xtreamQualityFromInfo,
  xtreamQualityFromName,
} from '../../../sources/xtream/catalog/item_facts.ts';
import {
  streamAddress,
  type XtreamAccount,
} from '../../../sources/xtream/catalog/stream_addresses.ts';
import {
  jsonLooseInt,
  jsonName,
  jsonTrimmedString,
  looseInt,
} from '../../../sources/xtream/client/json_fields.ts';
import { XtreamClient } from '../../../sources/xtream/client/xtream_client.ts';
import { detectContentLanguage } from '../../../titles/language/content_language.ts';
import { normalizeTitle } from '../../../titles/names/normalize_title.ts';

const USUAL_EXTENSION = 'mkv';

export interface IndexedSeries {
  readonly sourceId: string;
  readonly seriesId: number;
  readonly name: string;
  /** Its TMDB number or its IMDb id. */
  readonly externalId?: string;
}

/** The episodes of a series, as its panel lists them. */
export async function fetchXtreamSeriesEpisodes(
  host: AdapterHost,
  config: SourceConfig,
  options: SourceRequestOptions,
  series: IndexedSeries,
): Promise<SearchIndexEntry[]> {
  const client = XtreamClient.fromConfig(config, options, host);
  const indexedAt = new Date();
  if (normalizeTitle(series.name) === '') return [];
  const { episodes: seasons } = await client.getSeriesInfo(series.seriesId);
  return membersOf(seasons).flatMap(([key, episodes]) =>
    membersOf(episodes)
      .map(([, episode]) => episode)
      .filter(isJsonObject)
      .map((episode) => {
        // In a list the first season may be any: its place tells only what the episode doesn't.
        const listed = Array.isArray(seasons) ? jsonLooseInt(episode, 'season') : undefined;
        const season = listed ?? looseInt(key);
        return episodeEntryOf(episode, client, { series, season, indexedAt });
      })
      .filter((entry) => entry !== undefined),
  );
}

/** PHP writes a list when the keys are 0, 1, 2 and so on, else an object. */
function membersOf(value: unknown): [string, unknown][] {
  return isJsonObject(value) || Array.isArray(value) ? Object.entries(value) : [];
}

interface EpisodeContext {
  readonly series: IndexedSeries;
  readonly season: number | undefined;
  readonly indexedAt: Date;
}

/** None without an id and a number. */
function episodeEntryOf(
  episode: JsonObject,
  account: XtreamAccount,
  { series, season, indexedAt }: EpisodeContext,
): SearchIndexEntry | undefined {
  const { sourceId, seriesId, name } = series;
  const episodeId = jsonLooseInt(episode, 'id');
  const episodeNumber = jsonLooseInt(episode, 'episode_num');
  if (episodeId === undefined || episodeNumber === undefined) return undefined;
  const title = jsonName(episode, 'title') ?? `${name} E${episodeNumber}`;
  const normalizedTitle = normalizeTitle(title);
  const normalizedSeriesTitle = normalizeTitle(name);
  const extension = extensionOf(episode);
  const language = detectContentLanguage(name, title);
  return {
    id: `xtream_episode_${sourceId}_${episodeId}`,
    sourceId,
    mediaKind: 'episode',
    title,
    normalizedTitle,
    normalizedAliases: [],
    searchTextNormalized: [normalizedTitle, normalizedSeriesTitle].filter(Boolean).join(' '),
    ...parseExternalIds({ tmdb: series.externalId }),
    seriesTitle: name,
    normalizedSeriesTitle,
    seasonNumber: season,
    episodeNumber,
    seriesId,
    episodeId,
    streamUrl: streamAddress(account, 'series', episodeId, extension),
    protocol: protocolOfExtension(extension),
    containerExtension: extension,
    qualityHint: xtreamQualityFromInfo(episode) ?? xtreamQualityFromName({ name }),
    languageCodes: language.languages,
    languageMulti: language.multi,
    languageSignal: language.signal,
    lastIndexedAt: indexedAt,
  };
}

function extensionOf(episode: JsonObject): string {
  const written = jsonTrimmedString(episode, 'container_extension') ?? '';
  return written.replaceAll('.', '').toLowerCase() || USUAL_EXTENSION;
}
