import { SyncState } from '../../core/outbox/sync_state.ts';
import {
  flagMember,
  isJsonObject,
  type JsonObject,
  numberMember,
  optionalFlag,
  optionalText,
  optionalWholeNumber,
  textMember,
} from '../../platform/json/json_object.ts';
import { sameValue } from '../../platform/providers/providers.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import { IndexedList } from './indexed_list.ts';
import { readSourceConfig, type SourceConfig } from './source_config.ts';
import { SourceField } from './source_field.ts';
import { SourceIndexState } from './source_index_state.ts';
import { SourceKind } from './source_kind.ts';

/**
 * A source that was indexed in another version is read again at once. To be raised whenever the same answer of a
 * source gives other rows than before.
 */
const INDEX_VERSION = 16;
const INDEX_MAX_AGE_MS = 12 * 60 * 60 * 1000;

/** One of the user's own content providers. Times are ISO-8601 texts, as they were written. */
export interface SourceRecord extends SourceRuntimeFacts {
  readonly id: string;
  readonly name: string;
  readonly type: SourceKind;
  /** The source is used: indexed, listed, played. */
  readonly isActive: boolean;
  readonly configValues: SourceConfig;
  /** A guide that the user gave for this source. */
  readonly epgUrl?: string;
  /** Only one device of the account may play it at a time. */
  readonly enforceSingleDevicePlayback: boolean;
  readonly sortOrder: number;
  /** Set by the backend. */
  readonly updatedAt?: string;
  readonly syncState: SyncState;
  /** What wins over a newer copy while this one waits to be sent; all of it where that is unknown. */
  readonly changedFields?: readonly SourceField[];
  /** The change that was sent last and has no answer yet. */
  readonly sent?: SentChange;
  /** When the record last came from the backend or went there. */
  readonly lastPushedAt?: string;
}

/** A change that may have arrived or not. */
export interface SentChange {
  readonly opId: string;
  /** Without those that were changed again since. */
  readonly fields: readonly SourceField[];
}

/** What checking and indexing found out. It never leaves the device. */
export interface SourceRuntimeFacts {
  /** "unknown", "healthy" or "unhealthy". */
  readonly health: string;
  readonly lastValidatedAt?: string;
  readonly channelCount?: number;
  readonly hasVod?: boolean;
  readonly lastLatencyMs?: number;
  readonly lastErrorCode?: string;
  readonly indexState: SourceIndexState;
  readonly lastIndexedAt?: string;
  readonly indexVersion?: number;
  /** What couldn't be read since the address changed: the rows of these are still those from before. */
  readonly outdatedLists?: readonly IndexedList[];
  /** Also set when the last run was only partly done. */
  readonly lastIndexError?: string;
  readonly lastIndexMovieCount?: number;
  readonly lastIndexSeriesCount?: number;
  readonly episodeIndexState: SourceIndexState;
  readonly lastEpisodeIndexedAt?: string;
  readonly lastEpisodeIndexError?: string;
}

const RUNTIME_FACTS = Object.keys({
  health: true,
  lastValidatedAt: true,
  channelCount: true,
  hasVod: true,
  lastLatencyMs: true,
  lastErrorCode: true,
  indexState: true,
  lastIndexedAt: true,
  indexVersion: true,
  outdatedLists: true,
  lastIndexError: true,
  lastIndexMovieCount: true,
  lastIndexSeriesCount: true,
  episodeIndexState: true,
  lastEpisodeIndexedAt: true,
  lastEpisodeIndexError: true,
} satisfies Record<keyof SourceRuntimeFacts, true>) as (keyof SourceRuntimeFacts)[];

type FixedField = 'id' | 'type' | 'epgUrl' | 'updatedAt';
export type SourceRecordChanges = Partial<Omit<SourceRecord, FixedField>>;

export type ClearableField =
  | 'lastIndexedAt'
  | 'indexVersion'
  | 'lastIndexError'
  | 'lastEpisodeIndexedAt'
  | 'lastEpisodeIndexError';

export interface IndexQuestion {
  readonly now: Date;
  readonly force?: boolean;
  readonly skip?: boolean;
  /** For sources whose episodes are indexed too: Xtream. */
  readonly includeEpisodes?: boolean;
}

export interface IndexOutcome {
  readonly time: string;
  /** There was nothing at all, not even an episode that belongs to no series. */
  readonly isEmpty: boolean;
  /** A count that is missing is of something that couldn't be read: what was there stays. */
  readonly liveCount?: number;
  readonly movieCount?: number;
  readonly seriesCount?: number;
  /** Why a part of the run failed, while the run as a whole ended well. */
  readonly partialError?: string;
}

export const SourceRecord = {
  /** A member of the wrong kind is an error, a missing one has a default. */
  fromJson(json: JsonObject): SourceRecord {
    return {
      id: textMember(json, 'id', ''),
      name: textMember(json, 'name', ''),
      type: textMember(json, 'type', SourceKind.m3u),
      health: textMember(json, 'health', 'unknown'),
      isActive: flagMember(json, 'isActive', false),
      configValues: readSourceConfig(json, 'configValues'),
      epgUrl: optionalText(json, 'epgUrl'),
      enforceSingleDevicePlayback: flagMember(json, 'enforceSingleDevicePlayback', false),
      sortOrder: Math.trunc(numberMember(json, 'sortOrder', 0)),
      updatedAt: optionalText(json, 'updatedAt'),
      lastValidatedAt: optionalText(json, 'lastValidatedAt'),
      channelCount: optionalWholeNumber(json, 'channelCount'),
      hasVod: optionalFlag(json, 'hasVod'),
      lastLatencyMs: optionalWholeNumber(json, 'lastLatencyMs'),
      lastErrorCode: optionalText(json, 'lastErrorCode'),
      indexState: SourceIndexState.fromText(optionalText(json, 'indexState'), 'idle'),
      lastIndexedAt: optionalText(json, 'lastIndexedAt'),
      indexVersion: optionalWholeNumber(json, 'indexVersion'),
      outdatedLists: readOutdatedLists(json),
      lastIndexError: optionalText(json, 'lastIndexError'),
      lastIndexMovieCount: optionalWholeNumber(json, 'lastIndexMovieCount'),
      lastIndexSeriesCount: optionalWholeNumber(json, 'lastIndexSeriesCount'),
      episodeIndexState: SourceIndexState.fromText(optionalText(json, 'episodeIndexState'), 'idle'),
      lastEpisodeIndexedAt: optionalText(json, 'lastEpisodeIndexedAt'),
      lastEpisodeIndexError: optionalText(json, 'lastEpisodeIndexError'),
      syncState: SyncState.fromText(optionalText(json, 'syncState'), 'synced'),
      changedFields: readFields(json, 'changedFields'),
      sent: readSentChange(json.sent),
      lastPushedAt: optionalText(json, 'lastPushedAt'),
    };
  },

  /** All members are always there, with null for what the record doesn't have. */
  toJson(record: SourceRecord): JsonObject {
    return {
      id: record.id,
      name: record.name,
      type: record.type,
      health: record.health,
      isActive: record.isActive,
      configValues: record.configValues,
      epgUrl: record.epgUrl ?? null,
      enforceSingleDevicePlayback: record.enforceSingleDevicePlayback,
      sortOrder: record.sortOrder,
      updatedAt: record.updatedAt ?? null,
      lastValidatedAt: record.lastValidatedAt ?? null,
      channelCount: record.channelCount ?? null,
      hasVod: record.hasVod ?? null,
      lastLatencyMs: record.lastLatencyMs ?? null,
      lastErrorCode: record.lastErrorCode ?? null,
      indexState: record.indexState,
      lastIndexedAt: record.lastIndexedAt ?? null,
      indexVersion: record.indexVersion ?? null,
      outdatedLists: record.outdatedLists ?? null,
      lastIndexError: record.lastIndexError ?? null,
      lastIndexMovieCount: record.lastIndexMovieCount ?? null,
      lastIndexSeriesCount: record.lastIndexSeriesCount ?? null,
      episodeIndexState: record.episodeIndexState,
      lastEpisodeIndexedAt: record.lastEpisodeIndexedAt ?? null,
      lastEpisodeIndexError: record.lastEpisodeIndexError ?? null,
      syncState: record.syncState,
      changedFields: record.changedFields?.map((field) => SourceField.textOf(field)) ?? null,
      sent: record.sent
        ? {
            opId: record.sent.opId,
            fields: record.sent.fields.map((field) => SourceField.textOf(field)),
          }
        : null,
      lastPushedAt: record.lastPushedAt ?? null,
    };
  },

  /** An undefined change keeps the field; what is to go is named. */
  copyWith(
    record: SourceRecord,
    changes: SourceRecordChanges,
    cleared: readonly ClearableField[] = [],
  ): SourceRecord {
    const given = Object.entries(changes).filter(([, value]) => value !== undefined);
    return {
      ...record,
      ...Object.fromEntries(given),
      ...Object.fromEntries(cleared.map((field) => [field, undefined])),
    };
  },

  /** A record that is new on this device. */
  added(record: SourceRecord): SourceRecord {
    return { ...record, syncState: 'pendingUpsert', changedFields: [] };
  },

  /** A record that its user changed, perhaps in nothing of which others must hear. */
  edited(before: SourceRecord, after: SourceRecord): SourceRecord {
    const known = before.syncState === 'synced' ? [] : before.changedFields;
    const isSame = (field: SourceField): boolean => sameValue(before[field], after[field]);
    const changedFields =
      known && SourceField.values.filter((field) => known.includes(field) || !isSame(field));
    if (before.syncState === 'synced' && changedFields?.length === 0) return after;
    const sent = before.sent && { ...before.sent, fields: before.sent.fields.filter(isSame) };
    return { ...after, syncState: 'pendingUpsert', changedFields, sent };
  },

  /** A record that its user deleted. Whoever adds it again gives all of it anew. */
  deleted(record: SourceRecord): SourceRecord {
    return { ...record, syncState: 'pendingDelete', changedFields: undefined, sent: undefined };
  },

  /** Whether nothing shows that the backend has heard of the record. */
  isOnlyHere({ syncState, updatedAt }: SourceRecord): boolean {
    return syncState === 'pendingUpsert' && updatedAt === undefined;
  },

  /**
   * Whether the backend has yet to hear of the source: it may be unknown there, or come back. One that is
   * known there has nothing left to tell once a change of it was refused.
   */
  isUntold({ syncState, changedFields, updatedAt }: SourceRecord): boolean {
    const isKnown = updatedAt !== undefined && changedFields?.length === 0;
    return syncState === 'pendingUpsert' && !isKnown;
  },

  /** What was changed and not sent since; all of it where that is unknown. */
  unsentFields({ changedFields, sent }: SourceRecord): readonly SourceField[] | undefined {
    if (!sent) return changedFields;
    const known = changedFields ?? SourceField.values;
    return known.filter((field) => !sent.fields.includes(field));
  },

  /** The record once the backend has taken or refused the change that was sent of it. */
  answered(
    record: SourceRecord,
    { isRefused, time }: { readonly isRefused: boolean; readonly time: Date },
  ): SourceRecord {
    const unsent = SourceRecord.unsentFields(record);
    // One that was refused may be unknown to the backend, and yet it is the user's.
    const isInStep = !isRefused && unsent?.length === 0;
    return {
      ...record,
      syncState: isInStep ? 'synced' : 'pendingUpsert',
      changedFields: isInStep ? undefined : unsent,
      sent: undefined,
      lastPushedAt: time.toISOString(),
    };
  },

  /** A newer copy of the record, save for what the backend has yet to hear of. */
  renewed(record: SourceRecord, newer: SourceRecord): SourceRecord {
    const { syncState, changedFields = [], sent } = record;
    if (changedFields.length === 0) return newer;
    const changes = Object.fromEntries(changedFields.map((field) => [field, record[field]]));
    return { ...newer, ...(changes as Partial<SourceRecord>), syncState, changedFields, sent };
  },

  /** The record with what another one knows of checking and indexing. */
  withRuntimeFacts(record: SourceRecord, facts: SourceRuntimeFacts): SourceRecord {
    const known = RUNTIME_FACTS.map((name) => [name, facts[name]]);
    return { ...record, ...(Object.fromEntries(known) as SourceRuntimeFacts) };
  },

  /** Whether the source's catalogue is to be read now. */
  needsIndexing(
    record: SourceRecord,
    { now, force = false, skip = false, includeEpisodes = false }: IndexQuestion,
  ): boolean {
    if (force) return true;
    if (skip) return false;
    if (record.indexVersion !== INDEX_VERSION) return true;
    const indexedAt = parseIsoTime(record.lastIndexedAt ?? '');
    // A clock that was ahead once leaves a time that is still to come.
    if (!indexedAt || Math.abs(now.getTime() - indexedAt.getTime()) > INDEX_MAX_AGE_MS) return true;
    if (record.indexState !== 'ready' && record.indexState !== 'empty') return true;
    return includeEpisodes && record.episodeIndexState !== 'ready';
  },

  /**
   * The lists of which all is really gone that the source no longer has. Else it may have trouble; but since they
   * were read its address changed, or another version took a playlist's films for channels.
   */
  outdatedLists({ type, indexVersion, outdatedLists = [] }: SourceRecord): readonly IndexedList[] {
    const isOtherPlaylist = type === SourceKind.m3u && indexVersion !== INDEX_VERSION;
    return indexVersion === undefined || isOtherPlaylist ? IndexedList.values : outdatedLists;
  },

  afterIndexSuccess(record: SourceRecord, outcome: IndexOutcome): SourceRecord {
    const { time, isEmpty, liveCount, movieCount, seriesCount, partialError } = outcome;
    const found = isEmpty ? 'empty' : 'ready';
    const counts = { movies: movieCount, series: seriesCount, liveChannels: liveCount };
    const outdated = SourceRecord.outdatedLists(record).filter(
      (list) => counts[list] === undefined,
    );
    return {
      ...record,
      indexState: partialError === undefined ? found : 'stale',
      lastIndexedAt: time,
      indexVersion: INDEX_VERSION,
      outdatedLists: outdated.length > 0 ? outdated : undefined,
      lastIndexError: partialError,
      // One that another device added was never checked here.
      channelCount: record.channelCount ?? liveCount,
      lastIndexMovieCount: movieCount ?? record.lastIndexMovieCount,
      lastIndexSeriesCount: seriesCount ?? record.lastIndexSeriesCount,
      episodeIndexState: 'ready',
      lastEpisodeIndexedAt: time,
      lastEpisodeIndexError: undefined,
    };
  },

  /** The record of a source of which nothing is left that was read. */
  neverIndexed(record: SourceRecord): SourceRecord {
    return SourceRecord.copyWith(record, { indexState: 'idle', episodeIndexState: 'idle' }, [
      'lastIndexedAt',
      'indexVersion',
      'lastIndexError',
      'lastEpisodeIndexedAt',
      'lastEpisodeIndexError',
    ]);
  },

  /** Names one problem of the index, so that people hear of it once. */
  indexFailureKey(record: SourceRecord): string {
    return `${record.indexState}:${(record.lastIndexError ?? record.lastErrorCode ?? '').trim()}`;
  },
};

function readOutdatedLists({ outdatedLists }: JsonObject): readonly IndexedList[] | undefined {
  if (!Array.isArray(outdatedLists)) return undefined;
  return IndexedList.values.filter((list) => outdatedLists.includes(list));
}

function readFields(json: JsonObject, name: string): readonly SourceField[] | undefined {
  const { [name]: names } = json;
  if (!Array.isArray(names)) return undefined;
  return SourceField.values.filter((field) => names.includes(SourceField.textOf(field)));
}

function readSentChange(json: unknown): SentChange | undefined {
  if (!isJsonObject(json) || typeof json.opId !== 'string') return undefined;
  return { opId: json.opId, fields: readFields(json, 'fields') ?? [] };
}
