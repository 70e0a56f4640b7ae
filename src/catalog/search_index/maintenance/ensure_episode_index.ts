import { isTimeout } from '../../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../../core/reporting/network_failure.ts';
import { privateName } from '../../../core/reporting/redaction/private_name.ts';
import type { AdapterHost } from '../../../sources/adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../../sources/adapters/source_request_options.ts';
import { shortErrorText } from '../../../sources/errors/short_error_text.ts';
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { ReachableSource } from '../../../sources/store/active_sources.ts';
import type { SearchIndexRepository } from '../search_index_repository.ts';
import { seriesRowsOf, type WantedSeries } from './series_rows.ts';
import { fetchXtreamSeriesEpisodes } from './xtream_episodes.ts';

/** A series may stand in a panel once for each language. */
const REQUESTS_AT_ONCE = 4;

/** What a search for streams works with. */
export interface EpisodeIndexContext {
  readonly index: SearchIndexRepository;
  readonly host: AdapterHost;
  readonly options: SourceRequestOptions;
  /** Tells people that a source can't be used now. */
  readonly reportSourceFailure: (source: ReachableSource, error: unknown) => void;
  /** The ids of panels that gave no answer: this search asks them no more. */
  readonly silentPanels: Set<string>;
}

/**
 * Indexes the episodes of a series if the source is a panel that has it: panels list them one series at a
 * time, so they wait until somebody looks for one. Answers whether there are new ones.
 */
export async function ensureEpisodeIndex(
  context: EpisodeIndexContext,
  source: ReachableSource,
  series: WantedSeries,
): Promise<boolean> {
  if (source.type !== SourceKind.xtream) return false;
  const left = [...(await seriesRowsOf(context.index, source.id, series))];
  const readOn = async (): Promise<boolean> => {
    let isAdded = false;
    for (let row = left.shift(); row; row = left.shift()) {
      isAdded = (await ensureEpisodesOfSeries(context, source, row)) || isAdded;
    }
    return isAdded;
  };
  const added = await Promise.all(Array.from({ length: REQUESTS_AT_ONCE }, readOn));
  return added.includes(true);
}

/** The same for one entry of the index. */
export async function ensureEpisodesOfSeries(
  context: EpisodeIndexContext,
  source: ReachableSource,
  row: SearchIndexEntry,
): Promise<boolean> {
  const { seriesId } = row;
  if (source.type !== SourceKind.xtream || seriesId === undefined) return false;
  if (context.silentPanels.has(source.id)) return false;
  if (await context.index.hasEpisodesForSeries(source.id, seriesId)) return false;
  const entries = await fetchEpisodes(context, source, row, seriesId);
  try {
    await context.index.writeEntries(entries);
    return entries.length > 0;
  } catch (error) {
    log('write failed', source, seriesId, error);
    return false;
  }
}

/** None when the source fails: the other series and sources go on. */
async function fetchEpisodes(
  { host, options, reportSourceFailure, silentPanels }: EpisodeIndexContext,
  source: ReachableSource,
  { title, tmdbId, imdbId }: SearchIndexEntry,
  seriesId: number,
): Promise<readonly SearchIndexEntry[]> {
  const externalId = tmdbId ?? imdbId;
  const series = { sourceId: source.id, seriesId, name: title, externalId };
  try {
    return await fetchXtreamSeriesEpisodes(host, source.configValues, options, series);
  } catch (error) {
    log('failed', source, seriesId, error);
    if (isTimeout(error) || isConnectionError(error)) silentPanels.add(source.id);
    reportSourceFailure(source, error);
    return [];
  }
}

function log(what: string, { name }: ReachableSource, seriesId: number, error: unknown): void {
  const text = shortErrorText(error);
  const where = `${privateName(name)} series ${seriesId}`;
  console.log(`[Orvy] On-demand episode index ${what} for ${where}: ${text}`);
}
