/*
 * Asks an Xtream panel for the episodes of one series and turns each into an entry for the search
 * index. The answer is loosely shaped, so seasons and episodes are both read from lists or
 * objects, and what is damaged is left out rather than failing the rest. What an episode doesn't
 * tell itself, such as its ids in other catalogs, its group and often its language, comes from the
 * entry of the series. Nothing is written here: the caller gets the entries, or undefined when the
 * panel gave no seasons.
 */
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import type { AdapterHost } from '../../../sources/adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../../sources/adapters/source_request_options.ts';
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import type { SourceConfig } from '../../../sources/records/source_config.ts';
import {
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
import {
  detectContentLanguage,
  languageFromTitleMarkers,
} from '../../../titles/language/content_language.ts';
import { cleanCatalogTitle } from '../../../titles/names/clean_catalog_title.ts';
import { normalizeTitle } from '../../../titles/names/normalize_title.ts';

/**
 * Becomes part of the stream address and decides the protocol, so an episode can't go without one.
 */
const USUAL_EXTENSION = 'mkv';

/** The episodes of a series, as its panel lists them; none when the answer has no list. */
export async function fetchXtreamSeriesEpisodes(
  host: AdapterHost,
  config: SourceConfig,
  options: SourceRequestOptions,
  series: SearchIndexEntry,
): Promise<SearchIndexEntry[] | undefined> {
  // The client also serves as the account from which the stream addresses are made.
  const client = XtreamClient.fromConfig(config, options, host);
  const indexedAt = new Date();
  // Here the panel isn't asked at all. The empty list differs from the undefined below, which
  // means that it was asked and gave no list.
  if (series.seriesId === undefined || normalizeTitle(series.title) === '') return [];
  const { episodes: seasons } = await client.getSeriesInfo(series.seriesId);
  // Panels refuse with a success.
  if (!isJsonObject(seasons) && !Array.isArray(seasons)) return undefined;
  return membersOf(seasons).flatMap(([key, episodes]) =>
    membersOf(episodes)
      .map(([, episode]) => episode)
      .filter(isJsonObject)
      .map((episode) => {
        // In a list the first season may be any: its place tells only what the episode doesn't.
        const listed = Array.isArray(seasons) ? jsonLooseInt(episode, 'season') : undefined;
        // A key like "specials" gives undefined, and the episode stays without a season. A season
        // 0 that is listed is kept, since only a missing one falls back to the place.
        const season = listed ?? looseInt(key);
        return episodeEntryOf(episode, client, { series, season, indexedAt });
      })
      .filter((entry) => entry !== undefined),
  );
}

/** PHP writes a list when the keys are 0, 1, 2 and so on, else an object. */
function membersOf(value: unknown): [string, unknown][] {
  // The check matters for text: `Object.entries` would split "damaged" into its letters.
  return isJsonObject(value) || Array.isArray(value) ? Object.entries(value) : [];
}

interface EpisodeContext {
  readonly series: SearchIndexEntry;
  readonly season: number | undefined;
  readonly indexedAt: Date;
}

/** None without an id and a number. */
function episodeEntryOf(
  episode: JsonObject,
  account: XtreamAccount,
  { series, season, indexedAt }: EpisodeContext,
): SearchIndexEntry | undefined {
  // The TMDB and IMDb ids are those of the series, not of the episode.
  const { sourceId, seriesId, title: name, tmdbId, imdbId, groupTitle, releaseYear } = series;
  const episodeId = jsonLooseInt(episode, 'id');
  const episodeNumber = jsonLooseInt(episode, 'episode_num');
  // The id is needed for the entry's own id and its address, the number to find it by. Both may
  // come as text: "3" is read as 3.
  if (episodeId === undefined || episodeNumber === undefined) return undefined;
  // Without a title, episode 3 of "Salt Road" is called "Salt Road E3".
  const title = jsonName(episode, 'title') ?? `${name} E${episodeNumber}`;
  const normalizedTitle = normalizeTitle(title);
  const normalizedSeriesTitle = normalizeTitle(name);
  const extension = extensionOf(episode);
  return {
    id: `xtream_episode_${sourceId}_${episodeId}`,
    sourceId,
    mediaKind: 'episode',
    title,
    normalizedTitle,
    normalizedAliases: [],
    searchTextNormalized: [normalizedTitle, normalizedSeriesTitle].filter(Boolean).join(' '),
    tmdbId,
    imdbId,
    seriesTitle: name,
    normalizedSeriesTitle,
    seasonNumber: season,
    episodeNumber,
    seriesId,
    episodeId,
    groupTitle,
    releaseYear,
    streamUrl: streamAddress(account, 'series', episodeId, extension),
    protocol: protocolOfExtension(extension),
    containerExtension: extension,
    qualityHint:
      xtreamQualityFromInfo(episode) ?? xtreamQualityFromName({ name: `${name} ${title}` }),
    ...languageOf(title, series),
    lastIndexedAt: indexedAt,
  };
}

type EpisodeLanguage = Pick<SearchIndexEntry, 'languageCodes' | 'languageMulti' | 'languageSignal'>;

/** Clear words of its own come first, then what the series and its category tell. */
function languageOf(title: string, series: SearchIndexEntry): EpisodeLanguage {
  const { languageCodes, languageMulti, languageSignal } = series;
  // A series that is sure of its language yields only to clear marks in the title, such as VOSTFR.
  // For others the rest of the series name is read along with it, in the place of a group.
  const own =
    languageSignal === 'explicit'
      ? languageFromTitleMarkers(title)
      : detectContentLanguage(besideNameOf(series), title);
  // The three values are taken together from one side, so a signal never stands beside languages
  // it wasn't found with.
  if (own?.signal !== 'explicit') return { languageCodes, languageMulti, languageSignal };
  return { languageCodes: own.languages, languageMulti: own.multi, languageSignal: own.signal };
}

/** "Salt Road (VF)" tells a language, "The Spanish Princess" doesn't. */
function besideNameOf({ title }: SearchIndexEntry): string {
  // Takes out only the first place where the clean name stands, so "Salt Road (VF)" leaves "·
  // (VF)". A name that isn't found as written leaves the title whole.
  return title.replace(cleanCatalogTitle(title), '·');
}

function extensionOf(episode: JsonObject): string {
  const written = jsonTrimmedString(episode, 'container_extension') ?? '';
  // The `||` also catches text that is empty once its dots are gone, which `??` would let through.
  return written.replaceAll('.', '').toLowerCase() || USUAL_EXTENSION;
}
