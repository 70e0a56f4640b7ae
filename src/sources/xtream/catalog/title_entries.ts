/*
 * Turns the raw films and series of a panel into entries for the search index. Both kinds go
 * through `titleFactsOf` for what they share, and then add their own id, kind and poster. An item
 * is left out, not reported, when its id or a usable title is missing.
 */
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { detectContentLanguage } from '../../../titles/language/content_language.ts';
import type { LanguageHints } from '../../../titles/language/language_hints.ts';
import { buildSearchText, normalizeTitle } from '../../../titles/names/normalize_title.ts';
import type { SearchIndexEntry } from '../../offer/search_index_entry.ts';
import { jsonLooseInt, jsonName, jsonTrimmedString } from '../client/json_fields.ts';
import { type CategoryNames, categoryNameOf } from './category_names.ts';
import {
  normalizeExtension,
  parseExternalIds,
  protocolOfExtension,
  releaseYearOf,
  xtreamQualityFromName,
} from './item_facts.ts';
import { streamAddress, type XtreamAccount } from './stream_addresses.ts';

/**
 * The same for all items of one reading; `sourceId` becomes part of each entry's id.
 */
export interface TitleContext {
  readonly sourceId: string;
  readonly categories: CategoryNames;
  readonly hints: LanguageHints;
  readonly indexedAt: Date;
}

/** The film that an item of "get_vod_streams" stands for; none without an id and a title. */
export function filmEntryOf(
  item: JsonObject,
  account: XtreamAccount,
  context: TitleContext,
): SearchIndexEntry | undefined {
  const streamId = jsonLooseInt(item, 'stream_id');
  const facts = titleFactsOf(item, context);
  if (streamId === undefined || !facts) return undefined;
  // One normalised extension serves the address, the protocol and the entry, so they can't
  // disagree: ".MKV" gives an address ending in ".mkv" and a progressive stream. Without one,
  // "mp4" is assumed.
  const extension = normalizeExtension(jsonTrimmedString(item, 'container_extension'), 'mp4');
  // For source "s1" and stream 42 the id is "xtream_movie_s1_42". The kind is part of it because a
  // series may have the same number.
  return {
    ...facts,
    id: `xtream_movie_${context.sourceId}_${streamId}`,
    mediaKind: 'movie',
    streamId,
    streamUrl: streamAddress(account, 'movie', streamId, extension),
    protocol: protocolOfExtension(extension),
    containerExtension: extension,
    qualityHint: xtreamQualityFromName(item),
    posterUrl: jsonTrimmedString(item, 'stream_icon'),
  };
}

/** The same for an item of "get_series". Its episodes are asked for when somebody opens it. */
export function seriesEntryOf(
  item: JsonObject,
  context: TitleContext,
): SearchIndexEntry | undefined {
  const seriesId = jsonLooseInt(item, 'series_id');
  const facts = titleFactsOf(item, context);
  if (seriesId === undefined || !facts) return undefined;
  // A series has no stream of its own, so there is no address and the protocol stays unknown.
  // "Series" stands where a film has its picture quality.
  return {
    ...facts,
    id: `xtream_series_${context.sourceId}_${seriesId}`,
    mediaKind: 'series',
    seriesId,
    protocol: 'unknown',
    qualityHint: 'Series',
    posterUrl: jsonTrimmedString(item, 'cover'),
  };
}

/** What films and series have in common. */
function titleFactsOf(
  item: JsonObject,
  { sourceId, categories, hints, indexedAt }: TitleContext,
): Omit<SearchIndexEntry, 'id' | 'mediaKind' | 'protocol'> | undefined {
  const title = jsonName(item, 'name') ?? '';
  const normalizedTitle = normalizeTitle(title);
  // The check is on the normalised title, so a name of which normalising leaves nothing is refused
  // too, not only a missing one.
  if (normalizedTitle === '') return undefined;
  // Goes by the category id alone, unlike live channels, where a name in the item comes first. It
  // is undefined for a category the panel didn't list.
  const groupTitle = categoryNameOf(item, categories);
  // The group is a clue as well, so the language can come from more than the title.
  const language = detectContentLanguage(groupTitle, title, hints);
  // The spread ids add a TMDB id or an IMDb id, never both, and nothing when the item has neither.
  return {
    sourceId,
    title,
    normalizedTitle,
    normalizedAliases: [],
    searchTextNormalized: buildSearchText(title, normalizedTitle),
    ...parseExternalIds(item),
    groupTitle,
    releaseYear: releaseYearOf(item, title),
    languageCodes: language.languages,
    languageMulti: language.multi,
    languageSignal: language.signal,
    lastIndexedAt: indexedAt,
  };
}
