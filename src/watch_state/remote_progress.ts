/*
 * Converts playback progress between the backend's JSON, which counts in whole seconds, and the
 * local record, which counts in milliseconds. When reading, the identity is built first, because
 * the snapshot borrows from it what the content lacks. When sending, a change joins the identity
 * with the data of a put; provider, media type and content id travel in the identity alone.
 */
import type { SyncChange } from '../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../core/outbox/sync_identity.ts';
import type { SyncAction } from '../core/outbox/sync_op.ts';
import {
  isJsonObject,
  type JsonObject,
  numberMember,
  optionalNumber,
  optionalText,
  optionalWholeNumber,
  textMember,
} from '../platform/json/json_object.ts';
import { parseIsoTime } from '../platform/time/iso_time.ts';
import { type ContentIdentity, titleOf } from './content_identity.ts';
import { type ContentSnapshot, shownMediaType } from './content_snapshot.ts';
import type { PlaybackProgressRecord } from './playback_progress_record.ts';

/** Reads a progress record as the backend sends it: in whole seconds. */
export function readRemoteProgress(json: JsonObject): PlaybackProgressRecord {
  const identity: ContentIdentity = {
    provider: textMember(json, 'provider', 'tmdb'),
    mediaType: textMember(json, 'media_type', 'movie'),
    contentId: textMember(json, 'content_id', ''),
    seasonNumber: optionalWholeNumber(json, 'season_number'),
    episodeNumber: optionalWholeNumber(json, 'episode_number'),
  };
  const durationS = optionalWholeNumber(json, 'duration_seconds');
  // A position of 12.9 seconds is cut to 12 and becomes 12000 ms. An unknown duration stays
  // undefined instead of turning into 0. Only the boolean true counts as completed; the text
  // "true" reads as unfinished.
  return {
    remoteId: optionalText(json, 'id'),
    identity,
    positionMs: Math.trunc(numberMember(json, 'position_seconds', 0)) * 1000,
    durationMs: durationS === undefined ? undefined : durationS * 1000,
    completed: json['completed'] === true,
    completedAt: readRemoteTime(json, 'completed_at'),
    updatedAt: readRemoteTime(json, 'updated_at') ?? new Date(0),
    syncState: 'synced',
    snapshot: readSnapshot(identity, json['content']),
    lastSourceId: optionalText(json, 'last_source_id'),
    lastSourceName: optionalText(json, 'last_source_name'),
    lastCandidateId: optionalText(json, 'last_candidate_id'),
    generation: optionalWholeNumber(json, 'generation') ?? 0,
  };
}

/**
 * A missing time is read as empty text and gives undefined, as does text that is no ISO time. The
 * caller decides what that means: completedAt stays unset, updatedAt falls back to the epoch.
 */
export function readRemoteTime(json: JsonObject, name: string): Date | undefined {
  return parseIsoTime(textMember(json, name, ''));
}

export interface ProgressChange {
  readonly identity: ContentIdentity;
  readonly action: SyncAction;
  /** What a put tells of the title. */
  readonly record?: PlaybackProgressRecord;
  /** All episodes of the title at once. */
  readonly wholeTitle?: boolean;
}

export function progressSyncChange(change: ProgressChange): SyncChange {
  const { identity, action, record, wholeTitle = false } = change;
  // Spreading false or undefined adds nothing, so the data key exists only for a put that has a
  // record. A delete carries none, even if a record was passed along.
  return {
    entity: 'progress',
    action,
    identity: progressSyncIdentity(wholeTitle ? titleOf(identity) : identity),
    ...(action === 'put' && record && { data: remoteProgressData(record) }),
  };
}

/** What a change of progress tells the backend. */
export function remoteProgressData(record: PlaybackProgressRecord): JsonObject {
  const { identity, durationMs } = record;
  // Unset values are sent as explicit nulls. Part seconds are dropped, so 59900 ms goes out as 59,
  // and a position that makes the round trip can come back up to 999 ms shorter.
  return {
    season_number: identity.seasonNumber ?? null,
    episode_number: identity.episodeNumber ?? null,
    position_seconds: Math.trunc(record.positionMs / 1000),
    duration_seconds: durationMs === undefined ? null : Math.trunc(durationMs / 1000),
    completed: record.completed,
    generation: record.generation,
    last_source_id: record.lastSourceId ?? null,
    last_source_name: record.lastSourceName ?? null,
    last_candidate_id: record.lastCandidateId ?? null,
  };
}

export function progressSyncIdentity(identity: ContentIdentity): SyncIdentity {
  // Season and episode stay undefined for a film, unlike the nulls in the data, and then leave no
  // part in the key.
  return SyncIdentity.fromValues({
    provider: identity.provider,
    media_type: identity.mediaType,
    content_id: identity.contentId,
    season_number: identity.seasonNumber,
    episode_number: identity.episodeNumber,
  });
}

function readSnapshot(identity: ContentIdentity, content: unknown): ContentSnapshot {
  const json = isJsonObject(content) ? content : {};
  // An empty title needs the || as well as the default, since both a missing and an empty one are
  // to end as the content id. Content that is no object counts as empty, so the snapshot then
  // rests on the identity alone.
  return {
    title: textMember(json, 'title', '') || identity.contentId,
    provider: textMember(json, 'provider', identity.provider),
    mediaType: textMember(json, 'media_type', shownMediaType(identity)),
    overview: optionalText(json, 'overview'),
    poster: optionalText(json, 'poster'),
    backdrop: optionalText(json, 'backdrop'),
    rating: optionalNumber(json, 'rating'),
    year: optionalText(json, 'year'),
  };
}
