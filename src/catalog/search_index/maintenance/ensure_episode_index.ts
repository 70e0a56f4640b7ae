import { isTimeout } from '../../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../../core/reporting/network_failure.ts';
import { privateName } from '../../../core/reporting/redaction/private_name.ts';
import type { RecentAnswers } from '../../../sources/adapters/recent_answers.ts';
import type { AdapterHost } from '../../../sources/adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../../sources/adapters/source_request_options.ts';
import { shortErrorText } from '../../../sources/errors/short_error_text.ts';
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { ReachableSource } from '../../../sources/store/active_sources.ts';
import type { PlayedVersion } from '../../../watch_state/played_version.ts';
import type { SearchIndexRepository, WantedNumber } from '../search_index_repository.ts';
import { findIncomplete, type IncompleteSeries } from './incomplete_series.ts';
import { rowsHeardIn, rowsInLanguage, seriesRowsOf, type WantedSeries } from './series_rows.ts';
import { fetchXtreamSeriesEpisodes } from './xtream_episodes.ts';

/** A series may stand in a panel once for each language. */
const REQUESTS_AT_ONCE = 4;
/** How long an answer is taken for all that the panel has of a series. */
const COMPLETE_MS = 60 * 60 * 1000;
/** Until a panel is asked again that failed, while there is an older answer. */
const RETRY_MS = 5 * 60 * 1000;

/** What a search for streams works with. */
export interface EpisodeIndexContext {
  readonly index: SearchIndexRepository;
  readonly host: AdapterHost;
  readonly options: SourceRequestOptions;
  /** Tells people that a source can't be used now. */
  readonly reportSourceFailure: (source: ReachableSource, error: unknown) => void;
  /** The ids of panels and of their series that gave no answer: this search asks them no more. */
  readonly unanswered: Set<string>;
  /** How many episodes panels told of their series lately. */
  readonly episodeReadings: RecentAnswers;
}

export interface WantedEpisodes extends WantedSeries {
  /** Leaves what is surely in other languages for later: a panel may have twenty. */
  readonly language?: string;
  /** Which series people go on with, whatever it speaks. */
  readonly watched?: Pick<PlayedVersion, 'sourceId' | 'seriesId'>;
}

/**
 * Indexes the episodes of a series if the source is a panel that has it: panels list them one series at a
 * time, so they wait until somebody looks for one. Answers whether there may be new ones.
 */
export async function ensureEpisodeIndex(
  context: EpisodeIndexContext,
  source: ReachableSource,
  { language, watched, ...series }: WantedEpisodes,
  wanted: WantedNumber,
): Promise<boolean> {
  if (source.type !== SourceKind.xtream) return false;
  const { sure, likely } = await seriesRowsOf(context.index, source.id, series);
  const rows = [...sure, ...likely];
  if (!language) return readSeries(context, source, rows, wanted);
  const isWatched = ({ sourceId, seriesId }: SearchIndexEntry): boolean =>
    sourceId === watched?.sourceId && seriesId === watched.seriesId;
  const first = new Set([...rows.filter(isWatched), ...rowsInLanguage(rows, series, language)]);
  return readSeries(context, source, [...first], wanted);
}

/** Whether a panel surely has a series in a language, and nobody has looked for the episodes of that yet. */
export async function hasUnreadVersion(
  index: SearchIndexRepository,
  panel: Pick<ReachableSource, 'id'>,
  series: WantedSeries,
  language: string,
): Promise<boolean> {
  const { sure } = await seriesRowsOf(index, panel.id, series);
  const heard = rowsHeardIn(sure, series, language);
  const ids = heard.map(({ seriesId }) => seriesId).filter((id) => id !== undefined);
  const known = await index.seriesWithEpisodes(panel.id, ids);
  return ids.some((id) => !known.has(id));
}

/** The same for one entry of the index. Without a number any episode will do. */
export async function ensureEpisodesOfSeries(
  context: EpisodeIndexContext,
  source: ReachableSource,
  row: SearchIndexEntry,
  wanted?: WantedNumber,
): Promise<boolean> {
  return source.type === SourceKind.xtream && readSeries(context, source, [row], wanted);
}

async function readSeries(
  context: EpisodeIndexContext,
  source: ReachableSource,
  rows: readonly SearchIndexEntry[],
  wanted: WantedNumber | undefined,
): Promise<boolean> {
  const left = await findIncomplete(context.index, source.id, rows, wanted);
  const readOn = async (): Promise<boolean> => {
    let isAdded = false;
    for (let series = left.shift(); series; series = left.shift()) {
      const count = await readEpisodes(context, source, series);
      // The others go on, but who refuses everything isn't asked for all of twenty versions.
      if (count === undefined) break;
      isAdded ||= count > 0;
    }
    return isAdded;
  };
  const added = await Promise.all(Array.from({ length: REQUESTS_AT_ONCE }, readOn));
  return added.includes(true);
}

/** How many the panel has, which is asked unless it has answered lately; none when it fails now. */
async function readEpisodes(
  context: EpisodeIndexContext,
  source: ReachableSource,
  series: IncompleteSeries,
): Promise<number | undefined> {
  const { id, lastIndexedAt } = series.row;
  const { episodeReadings, index, unanswered } = context;
  if (unanswered.has(source.id) || unanswered.has(id)) return 0;
  const key = `${id} ${lastIndexedAt.toISOString()}`;
  const ask = () => askForEpisodes(context, source, series);
  let count = await episodeReadings.get(key, ask, (found) =>
    found === undefined ? (series.isKnown ? RETRY_MS : 0) : COMPLETE_MS,
  );
  // When the source itself is read anew, its episodes are gone.
  const isGone = count && !(await index.seriesWithEpisodes(source.id, [series.seriesId])).size;
  if (isGone) count = await episodeReadings.join(key, ask);
  if (count === undefined) unanswered.add(id);
  return count;
}

/** How many the panel has; none when it fails: the other series and sources go on. */
async function askForEpisodes(
  { index, host, options, reportSourceFailure, unanswered }: EpisodeIndexContext,
  source: ReachableSource,
  { row, seriesId }: IncompleteSeries,
): Promise<number | undefined> {
  let entries: readonly SearchIndexEntry[] | undefined;
  try {
    entries = await fetchXtreamSeriesEpisodes(host, source.configValues, options, row);
  } catch (error) {
    log('failed', source, seriesId, error);
    if (isTimeout(error) || isConnectionError(error)) unanswered.add(source.id);
    reportSourceFailure(source, error);
    return undefined;
  }
  try {
    await index.writeEntries(entries ?? []);
    return entries?.length;
  } catch (error) {
    log('write failed', source, seriesId, error);
    return undefined;
  }
}

function log(what: string, { name }: ReachableSource, seriesId: number, error: unknown): void {
  const text = shortErrorText(error);
  const where = `${privateName(name)} series ${seriesId}`;
  console.log(`[Orvy] On-demand episode index ${what} for ${where}: ${text}`);
}
