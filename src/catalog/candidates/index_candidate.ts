import { Address } from '../../platform/address/address.ts';
import type { SourceRequestOptions } from '../../sources/adapters/source_request_options.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { streamRequestOf } from '../../sources/offer/stream_request.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { cleanCatalogTitle } from '../../titles/names/clean_catalog_title.ts';
import { countryOfSeries } from '../../titles/names/country_in_brackets.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { qualityWordOf, resolutionWordOf } from '../../titles/names/quality_word.ts';
import { textBehindNumber } from '../../titles/names/season_episode.ts';
import { versionLanguage } from '../../titles/names/version_language.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import type { IndexedEpisodeMatch } from '../search_index/match_by_title.ts';
import {
  type SearchIndexRepository,
  SERIES_ID_CLAUSE,
} from '../search_index/search_index_repository.ts';
import type { PlaybackEpisodeEntry } from './playback_episode_entry.ts';
import { StreamCandidate } from './stream_candidate.ts';

const MAX_LATER_ROWS = 96;

/** Whose entry it is, and how that source is asked. */
export interface EntrySource {
  readonly index: SearchIndexRepository;
  readonly source: Pick<SourceRecord, 'id' | 'name'>;
  readonly options: SourceRequestOptions;
}

/** The stream of an indexed film or episode; none for an entry that only names a series. */
export async function buildIndexCandidate(
  context: EntrySource,
  { entry, confidence, matchKind, isItself, matchedTitle }: IndexedEpisodeMatch,
): Promise<StreamCandidate | undefined> {
  const { source, options } = context;
  const url = streamUrlOf(entry);
  if (!url) return undefined;
  return {
    id: entry.id,
    sourceId: source.id,
    sourceName: source.name,
    label: entry.title,
    ...streamRequestOf(url, options.userAgent),
    title: entry.title,
    mediaKind: entry.mediaKind,
    protocol: entry.protocol,
    qualityLabel: qualityOf(entry),
    confidence,
    matchedTitle,
    tmdbId: entry.tmdbId,
    seriesId: entry.seriesId,
    country: countryOfSeries(entry.seriesTitle),
    matchKind,
    isItself,
    ...spokenIn(entry, matchedTitle),
    episodes: await laterEpisodeEntries(context, entry, matchedTitle),
  };
}

/** What its stream would play in, whatever title it is found for. */
export function versionOfEntry(entry: SearchIndexEntry): PlayedVersion {
  const { title, seriesTitle = title, sourceId, seriesId } = entry;
  const name = cleanCatalogTitle(seriesTitle);
  const matchedTitle = normalizeTitle(name);
  const spoken = spokenIn(entry, name);
  return StreamCandidate.version({ ...spoken, sourceId, seriesId, label: title, matchedTitle });
}

/** The episodes behind this one in its season, each once and if possible in its language; none for a film. */
async function laterEpisodeEntries(
  { index, source, options }: EntrySource,
  present: SearchIndexEntry,
  matchedTitle: string | undefined,
): Promise<PlaybackEpisodeEntry[]> {
  const { mediaKind, seriesId, seasonNumber, episodeNumber } = present;
  if (mediaKind !== 'episode' || seriesId === undefined) return [];
  if (seasonNumber === undefined || episodeNumber === undefined) return [];
  const rows = await index.entriesForSources([source.id], {
    clauses: ['media_kind = ?', SERIES_ID_CLAUSE, 'season_number = ?', 'episode_number > ?'],
    values: ['episode', seriesId, seasonNumber, episodeNumber],
    order: 'episode_number ASC, rowid ASC',
    limit: MAX_LATER_ROWS,
  });
  const languagesOf = (entry: SearchIndexEntry): string => {
    const { languages, multiLanguage, isSubtitled } = spokenIn(entry, matchedTitle);
    return [multiLanguage, isSubtitled, ...[...languages].toSorted()].join();
  };
  const wanted = languagesOf(present);
  const country = countryOfSeries(present.seriesTitle);
  const ending = textBehindNumber(present.title);
  // Playlists have one series in several languages, "Ghosts (US)" beside "Ghosts", and "VOSTFR" beside "VF".
  const likeness = (entry: SearchIndexEntry): number =>
    (languagesOf(entry) === wanted ? 4 : 0) +
    (countryOfSeries(entry.seriesTitle) === country ? 2 : 0) +
    Number(textBehindNumber(entry.title) === ending);
  const episodes = new Map<number | undefined, SearchIndexEntry>();
  for (const row of rows) {
    const known = episodes.get(row.episodeNumber);
    const isBetter = !known || likeness(row) > likeness(known);
    if (streamUrlOf(row) && isBetter) episodes.set(row.episodeNumber, row);
  }
  return [...episodes.values()].map((row) => ({
    id: row.id,
    title: row.title,
    mediaKind: row.mediaKind,
    sourceId: source.id,
    sourceName: source.name,
    ...streamRequestOf(row.streamUrl ?? Address.empty, options.userAgent),
    protocol: row.protocol,
    seasonNumber: row.seasonNumber,
    episodeNumber: row.episodeNumber,
    isOtherVersion: languagesOf(row) !== wanted,
  }));
}

/** What an entry tells once its name is known; the title of an episode may be "The English Patient". */
export function spokenIn(
  entry: SearchIndexEntry,
  name = '',
): Pick<StreamCandidate, 'languages' | 'multiLanguage' | 'isSubtitled' | 'languageSignal'> {
  const { languageCodes: languages, languageMulti: multi, languageSignal: signal } = entry;
  const isEpisode = entry.mediaKind === 'episode';
  const written = {
    title: (isEpisode ? entry.seriesTitle : entry.title) ?? '',
    behindNumber: isEpisode ? textBehindNumber(entry.title) : undefined,
    group: entry.groupTitle,
  };
  const told = versionLanguage(written, name, { languages, multi, signal });
  return {
    languages: told.languages,
    multiLanguage: told.multi,
    isSubtitled: told.isSubtitled,
    languageSignal: told.signal,
  };
}

/**
 * Of a playlist's film the first word of quality is known, which may tell no resolution ("BluRay 1080p"), or
 * the name of its group where it has none.
 */
function qualityOf({ qualityHint = '', groupTitle = '', title }: SearchIndexEntry) {
  const word = qualityWordOf(qualityHint);
  const isVague = word !== undefined && !resolutionWordOf(word);
  if (qualityHint !== groupTitle && !isVague) return qualityHint || undefined;
  return resolutionWordOf(`${title} ${groupTitle}`) ?? word;
}

/** A row without a stream reads back with an empty address. */
function streamUrlOf({ streamUrl }: SearchIndexEntry): Address | undefined {
  return streamUrl?.toString() ? streamUrl : undefined;
}
