/*
 * Names the values for sources and what comes from them: protocols, media kinds, index and guide
 * states, matching, sorting and the outcome of adding one. `SourceAddResultOutcome` is a record
 * with its own texts; the others are lists whose names are their texts.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

/**
 * `unknown` is a regular value, suited as the fallback for `fromText`.
 */
export const StreamProtocol = enumeration('StreamProtocol', [
  'hlsManifest',
  'mpegTs',
  'progressive',
  'unknown',
]);
export type StreamProtocol = ValueOf<typeof StreamProtocol>;

export const MediaKind = enumeration('MediaKind', ['movie', 'series', 'episode', 'live']);
export type MediaKind = ValueOf<typeof MediaKind>;

export const SourceIndexState = enumeration('SourceIndexState', [
  'idle',
  'syncing',
  'ready',
  'empty',
  'stale',
  'error',
]);
export type SourceIndexState = ValueOf<typeof SourceIndexState>;

export const SourceIndexWaitReason = enumeration('SourceIndexWaitReason', [
  'playback',
  'connectionLimit',
]);
export type SourceIndexWaitReason = ValueOf<typeof SourceIndexWaitReason>;

/**
 * Like `SourceIndexState` but without `empty`, so an index state can't be passed on as a guide
 * state unchecked.
 */
export const EpgSyncState = enumeration('EpgSyncState', [
  'idle',
  'syncing',
  'ready',
  'stale',
  'error',
]);
export type EpgSyncState = ValueOf<typeof EpgSyncState>;

export const EpgGuideKind = enumeration('EpgGuideKind', ['sourceOwn', 'custom']);
export type EpgGuideKind = ValueOf<typeof EpgGuideKind>;

export const PlaybackMatchKind = enumeration('PlaybackMatchKind', ['tmdbExact', 'titleFallback']);
export type PlaybackMatchKind = ValueOf<typeof PlaybackMatchKind>;

export const PlaybackLanguageSignal = enumeration('PlaybackLanguageSignal', [
  'explicit',
  'neutral',
]);
export type PlaybackLanguageSignal = ValueOf<typeof PlaybackLanguageSignal>;

export const SortingCriterion = enumeration('SortingCriterion', [
  'language',
  'quality',
  'fileSize',
  'sourcePriority',
  'confidence',
]);
export type SortingCriterion = ValueOf<typeof SortingCriterion>;

/**
 * `fresh` and `alreadyPresent` are separate answers, so adding the same addon twice can be told
 * from a first import.
 */
export const StremioAddonImportStatus = enumeration('StremioAddonImportStatus', [
  'fresh',
  'alreadyPresent',
  'unsupported',
]);
export type StremioAddonImportStatus = ValueOf<typeof StremioAddonImportStatus>;

/**
 * Just `validationFailed` differs from its text, `validation_failed`.
 */
export const SourceAddResultOutcome = enumeration('SourceAddResultOutcome', {
  success: 'success',
  empty: 'empty',
  error: 'error',
  timeout: 'timeout',
  validationFailed: 'validation_failed',
});
export type SourceAddResultOutcome = ValueOf<typeof SourceAddResultOutcome>;
