/*
 * Reads the JSON messages of a native player into typed events, and its answer to a position query
 * into a report. The type member selects the event, and the remaining members are read leniently:
 * a missing one gets a default or stays undefined where the event allows it. An unknown type
 * yields undefined, which leaves it to the caller to log it. The event "closed" has no case here,
 * since the session sends it itself once a result has come.
 */
import { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import { StreamFailureKind } from '../../catalog/playback/stream_failure.ts';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import {
  isJsonObject,
  type JsonObject,
  optionalFlag,
  optionalText,
  optionalWholeNumber,
} from '../../platform/json/json_object.ts';
import { timeIn } from './native_player_result.ts';

export const NativePlayerState = enumeration('NativePlayerState', [
  'idle',
  'buffering',
  'ready',
  'playing',
  'paused',
  'ended',
]);
/**
 * Bears the name of the value above, so that one import brings both the reader and the type.
 */
export type NativePlayerState = ValueOf<typeof NativePlayerState>;

interface NativePosition {
  readonly position: number;
  readonly duration?: number;
  /** Which of the items of the session is meant. */
  readonly epoch: number;
}

/** What a native player tells while it plays. Times are milliseconds. */
export type NativePlayerEvent =
  | { readonly type: 'heartbeat' | 'videoSize' | 'closed' }
  | { readonly type: 'state'; readonly state: NativePlayerState }
  | ({ readonly type: 'progress'; readonly rewinds: number } & NativePosition)
  | ({ readonly type: 'paused' } & NativePosition)
  | { readonly type: 'error'; readonly candidateId?: string; readonly kind: PlaybackFailureKind }
  | SourceChange;

export interface SourceChange {
  readonly type: 'sourceChanged';
  readonly candidateId: string;
  readonly epoch: number;
  /** By the viewer, not by the player after a failure. Not every player tells. */
  readonly isChosen?: boolean;
  /** Why the stream before it failed, if it did. Not every player tells. */
  readonly kind?: StreamFailureKind;
}

/** None for an event that this app doesn't know. */
export function readNativePlayerEvent(json: JsonObject): NativePlayerEvent | undefined {
  // A player that sends no epoch is taken to mean item 0. These two are functions, so the members
  // are read only for the events that have them.
  const epoch = (): number => optionalWholeNumber(json, 'epoch') ?? 0;
  const place = (): NativePosition => ({
    position: timeIn(json, 'positionMs') ?? 0,
    duration: timeIn(json, 'durationMs'),
    epoch: epoch(),
  });
  const { type } = json;
  // Each case narrows type to its literal, so it can go into the event as it stands.
  switch (type) {
    case 'heartbeat':
    case 'videoSize':
      return { type };
    case 'state':
      // A state that is missing or not in the list counts as idle, so the event itself isn't lost.
      return { type, state: NativePlayerState.fromText(optionalText(json, 'value'), 'idle') };
    case 'progress':
      // A positionMs of 61500.8 becomes 61500; a text such as "61500" is no number and becomes 0.
      // A missing duration stays undefined, as 0 would pass for a known length.
      return { type, ...place(), rewinds: optionalWholeNumber(json, 'rewinds') ?? 0 };
    case 'paused':
      return { type, ...place() };
    case 'error':
      return {
        type,
        candidateId: optionalText(json, 'candidateId'),
        kind: PlaybackFailureKind.fromText(optionalText(json, 'kind'), 'unknown'),
      };
    // Here kind gets no fallback, unlike that of an error: without one it means that no failure
    // was told, which "unknown" would hide.
    case 'sourceChanged':
      return {
        type,
        candidateId: optionalText(json, 'candidateId') ?? '',
        epoch: epoch(),
        isChosen: optionalFlag(json, 'isChosen'),
        kind: StreamFailureKind.fromText(optionalText(json, 'kind')),
      };
    default:
      return undefined;
  }
}

/** An answer to "position". */
export interface NativePositionReport {
  readonly position: number;
  readonly duration?: number;
  /**
   * Stays undefined when missing, where an event would get 0, so a caller can tell that the player
   * named no item.
   */
  readonly epoch?: number;
  readonly rewinds: number;
}

export function readNativePositionReport(answer: unknown): NativePositionReport | undefined {
  // Any answer that is no object, null included, gives no report at all, not one with position 0.
  if (!isJsonObject(answer)) return undefined;
  return {
    position: timeIn(answer, 'positionMs') ?? 0,
    duration: timeIn(answer, 'durationMs'),
    epoch: optionalWholeNumber(answer, 'epoch'),
    rewinds: optionalWholeNumber(answer, 'rewinds') ?? 0,
  };
}
