/*
 * Turns what a user typed for an Xtream account, an M3U playlist or a Stremio addon into a stored
 * source. The input is normalized and checked, the outcome is reported, and then the record is
 * built, stored and shown by reloading the list. A failed check parts the ways: an account or
 * playlist is stored switched off, while an addon throws before the write. The check's signal is
 * asked once more right before the write, so leaving during the check adds nothing.
 */
import { AnalyticsEvent } from '../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../core/analytics/analytics_service.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { SourceException } from '../../core/errors/source_exception.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SourceValidationResult } from '../../sources/adapters/source_validation_result.ts';
import { reportSourceFailure } from '../../sources/errors/report_source_failure.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { refreshGuideAlone } from '../refresh/refresh_source.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { checkSource, type SourceCheck } from './check_source.ts';
import {
  addonConfig,
  typedPlaylist,
  type TypedPlaylist,
  type TypedSource,
  typedXtreamAccount,
  type TypedXtreamAccount,
} from './typed_source.ts';

/** A source that failed its check is kept too, switched off. */
export interface AddedSource {
  readonly record: SourceRecord;
  readonly validation: SourceValidationResult;
}

export interface AdditionOptions {
  /**
   * Becomes the id of the record; without it, one is made from the name and the time.
   */
  readonly id?: string;
  /** Ends the check; then nothing is added. */
  readonly signal?: AbortSignal;
}

export function addXtreamSource(
  providers: Reader,
  typed: TypedXtreamAccount,
  options?: AdditionOptions,
): Promise<AddedSource> {
  return addTypedSource(providers, typedXtreamAccount(typed), options);
}

export function addM3uSource(
  providers: Reader,
  typed: TypedPlaylist,
  options?: AdditionOptions,
): Promise<AddedSource> {
  return addTypedSource(providers, typedPlaylist(typed), options);
}

/** Takes the place of the same addon, if it is there already. One that can't be used isn't added. */
export async function addStremioAddon(
  providers: Reader,
  addonUrl: string,
  { signal }: Pick<AdditionOptions, 'signal'> = {},
): Promise<SourceRecord> {
  const present = await providers.read(sourcesRepositoryProvider).listSources();
  // The stored records are passed along so that another spelling of a known address can keep its
  // record id. The upsert then meets that record instead of making a second one.
  const configValues = addonConfig(addonUrl, present);
  const check = await checkSource(
    providers,
    { type: SourceKind.stremio, configValues },
    { signal },
  );
  reportValidation(providers, SourceKind.stremio, check.validation);
  const record = addonRecord(configValues, check, await nextSortOrder(providers));
  // The last point at which an abort prevents the addition; one that comes during the write is no
  // longer looked at here.
  check.signal.throwIfAborted();
  await providers.read(sourcesRepositoryProvider).upsertSource(record);
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  return record;
}

/** Fails for an addon that can't be used. */
export function addonRecord(
  configValues: ReturnType<typeof addonConfig>,
  check: SourceCheck,
  sortOrder: number,
): SourceRecord {
  const { ok, errorCode = 'INVALID_SOURCE', message } = check.validation;
  if (!ok) throw new SourceException(errorCode, message ?? 'Invalid addon.');
  // For a usable addon the check's message serves as its name. The || lets an empty message fall
  // back as well, which ?? would not.
  const typed = { type: SourceKind.stremio, name: message || 'Stremio Addon', configValues };
  return newRecord(configValues.recordId, typed, check, sortOrder);
}

/** Behind all others. */
export async function nextSortOrder(providers: Reader): Promise<number> {
  const sources = await providers.read(sourcesRepositoryProvider).listSources();
  // Relies on listSources being sorted by sortOrder, so that the last source has the highest: 0,
  // 2, 4 give 5. An empty list gives -1 + 1 = 0.
  return (sources.at(-1)?.sortOrder ?? -1) + 1;
}

/** "src_evening_tv_1726000000000000" */
export function newSourceId(name: string, now: Date): string {
  // A whole run of other characters becomes one underscore, so at most one is left at each end to
  // cut: "Télé du Salon!" gives "t_l_du_salon_", then "t_l_du_salon".
  const words = name.toLowerCase().replaceAll(/[^a-z0-9]+/g, '_');
  return `src_${words.replaceAll(/^_|_$/g, '')}_${now.getTime() * 1000}`;
}

/**
 * Stores the source whether or not the check passed, but only a good one gets an index run and a
 * guide refresh. The default id takes its time from before the check.
 */
async function addTypedSource(
  providers: Reader,
  typed: TypedSource,
  { id = newSourceId(typed.name, providers.read(clockProvider)()), signal }: AdditionOptions = {},
): Promise<AddedSource> {
  const check = await checkSource(providers, typed, { signal });
  const { validation } = check;
  reportValidation(providers, typed.type, validation);
  const record = newRecord(id, typed, check, await nextSortOrder(providers));
  check.signal.throwIfAborted();
  await providers.read(sourcesRepositoryProvider).upsertSource(record);
  // Before the list tells of it: who hears of a new source asks for a run too, which joins this one.
  if (validation.ok) {
    providers.read(sourceIndexingCoordinatorProvider).scheduleSync(id, { force: true });
  }
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  // Not awaited, so the caller has its answer without waiting for the guide.
  if (validation.ok) refreshGuideAlone(providers, id, { force: false });
  return { record, validation };
}

function newRecord(
  id: string,
  typed: TypedSource,
  { validation, facts }: SourceCheck,
  sortOrder: number,
): SourceRecord {
  // Exactly one allowed connection limits playback to a single device. A higher or unknown limit
  // doesn't, nor does a failed check.
  const { ok, guideUrl, maxConnections } = validation;
  return {
    id,
    ...typed,
    ...facts,
    isActive: ok,
    epgUrl: guideUrl,
    enforceSingleDevicePlayback: ok && maxConnections === 1,
    indexState: 'idle',
    episodeIndexState: 'idle',
    sortOrder,
    syncState: 'synced',
  };
}

function reportValidation(
  providers: Reader,
  kind: SourceKind,
  { ok, errorCode, message, channelCount }: SourceValidationResult,
): void {
  if (!ok) {
    const code = errorCode ?? 'UNKNOWN';
    reportSourceFailure({ operation: 'validation', kind, code, detail: message });
  }
  // A good account is sent as "xtream", an empty playlist as "m3u:EMPTY_PLAYLIST".
  const name = errorCode === undefined ? kind : `${kind}:${errorCode}`;
  const event = new AnalyticsEvent('source', ok ? 'add_ok' : 'add_fail', name, channelCount);
  providers.read(analyticsServiceProvider).trackEvent(event);
}
