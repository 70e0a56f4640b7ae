/*
 * Reads the text that a native player kept back into a result and the facts about what was played.
 * The result is read as in a running session; the rest comes from the recovery object, whose
 * members match those that recoveryJson writes.
 */
import { isJsonObject, optionalText } from '../../platform/json/json_object.ts';
import {
  type ContentIdentity,
  contentIdentityFromJson,
} from '../../watch_state/content_identity.ts';
import {
  type ContentSnapshot,
  contentSnapshotFromJson,
} from '../../watch_state/content_snapshot.ts';
import { type NativePlayerResult, readNativePlayerResult } from './native_player_result.ts';

/** A result that the native player kept until the app asks, and what was played. */
export interface PendingNativeResult {
  readonly result: NativePlayerResult;
  readonly identity?: ContentIdentity;
  readonly snapshot?: ContentSnapshot;
  readonly title?: string;
  readonly sourceId?: string;
  readonly sourceName?: string;
  readonly candidateId?: string;
}

/**
 * Throws for a text that is not JSON as well as for JSON that is no object.
 */
export function parsePendingNativeResult(text: string): PendingNativeResult {
  const json: unknown = JSON.parse(text);
  if (!isJsonObject(json)) throw new TypeError('A kept result is an object');
  // The two members after the spread win: a kept epoch of 3 and 2 rewinds come out as undefined
  // and 0, since both count within a session.
  const result = { ...readNativePlayerResult(json), epoch: undefined, rewinds: 0 };
  const { recovery } = json;
  // Recovery is null for live playback or without an identity, and then the result stands alone.
  if (!isJsonObject(recovery)) return { result };
  return {
    result,
    identity: contentIdentityFromJson(recovery['identity']),
    snapshot: contentSnapshotFromJson(recovery['snapshot']),
    title: optionalText(recovery, 'title'),
    sourceId: optionalText(recovery, 'sourceId'),
    sourceName: optionalText(recovery, 'sourceName'),
    candidateId: optionalText(recovery, 'candidateId'),
  };
}
