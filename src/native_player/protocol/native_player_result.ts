import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import {
  flagMember,
  type JsonObject,
  optionalText,
  optionalWholeNumber,
  textsMember,
} from '../../platform/json/json_object.ts';

export const NativePlayerResultReason = enumeration('NativePlayerResultReason', [
  'completed',
  'nextEpisode',
  'previousEpisode',
  'sourceSwitch',
  'episodePicker',
  'navigate',
  'error',
  'userClosed',
]);
export type NativePlayerResultReason = ValueOf<typeof NativePlayerResultReason>;

/** How a native playback ended. Times are milliseconds. */
export interface NativePlayerResult {
  readonly reason: NativePlayerResultReason;
  readonly lastPosition: number;
  readonly duration?: number;
  readonly completed: boolean;
  readonly failedCandidateIds: readonly string[];
  /** A page of the app that the viewer chose. */
  readonly navigateTo?: string;
  /** None says that it belongs to what the app believes to be playing. */
  readonly epoch?: number;
  readonly rewinds: number;
}

export function readNativePlayerResult(json: JsonObject): NativePlayerResult {
  return {
    reason: NativePlayerResultReason.fromText(json['reason'], 'userClosed'),
    lastPosition: timeIn(json, 'lastPositionMs') ?? 0,
    duration: timeIn(json, 'durationMs'),
    completed: flagMember(json, 'completed', false),
    failedCandidateIds: textsMember(json, 'failedCandidateIds'),
    navigateTo: optionalText(json, 'navigateTo'),
    epoch: optionalWholeNumber(json, 'epoch'),
    rewinds: optionalWholeNumber(json, 'rewinds') ?? 0,
  };
}

/** Whole milliseconds; none for anything that is no number. */
export function timeIn(json: JsonObject, name: string): number | undefined {
  const value = json[name];
  return typeof value === 'number' ? Math.trunc(value) : undefined;
}
