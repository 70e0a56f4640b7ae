/*
 * Names the values for player settings, controls, taps, failures and the native player's states
 * and results. Most are lists whose names are also their texts; three are records, because some of
 * their texts differ from the names in code. Several sets resemble each other without being the
 * same, so check which one a function takes.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

export const PlayerDecoderPreference = enumeration('PlayerDecoderPreference', [
  'auto',
  'forceHardware',
  'forceSoftware',
]);
export type PlayerDecoderPreference = ValueOf<typeof PlayerDecoderPreference>;

/**
 * Says `hardware` where `PlayerDecoderPreference` says `forceHardware`. Just `auto` is common to
 * both, so a preference has to be translated, not passed on.
 */
export const ForceDecoder = enumeration('ForceDecoder', ['auto', 'hardware', 'software']);
export type ForceDecoder = ValueOf<typeof ForceDecoder>;

export const SubtitleMode = enumeration('SubtitleMode', {
  off: 'off',
  uiOnForeignAudio: 'ui_on_foreign_audio',
});
export type SubtitleMode = ValueOf<typeof SubtitleMode>;

export const DefaultVideoFit = enumeration('DefaultVideoFit', ['fit', 'zoom', 'stretch']);
export type DefaultVideoFit = ValueOf<typeof DefaultVideoFit>;

/**
 * Has the same three values as `DefaultVideoFit`, so a default can be used as a mode as it is. A
 * value added to one alone ends that.
 */
export const PlayerVideoFitMode = enumeration('PlayerVideoFitMode', ['fit', 'zoom', 'stretch']);
export type PlayerVideoFitMode = ValueOf<typeof PlayerVideoFitMode>;

/**
 * Read and written as `before_end`; the name `beforeEnd` is not accepted as text.
 */
export const NextEpisodeTiming = enumeration('NextEpisodeTiming', {
  end: 'end',
  beforeEnd: 'before_end',
});
export type NextEpisodeTiming = ValueOf<typeof NextEpisodeTiming>;

export const UpNextMode = enumeration('UpNextMode', ['countdown', 'manual', 'stillWatching']);
export type UpNextMode = ValueOf<typeof UpNextMode>;

/**
 * `unsupportedFormat` has the text `unsupported`. Reading `unsupportedFormat` itself with the
 * fallback `unknown` gives `unknown`.
 */
export const PlaybackFailureKind = enumeration('PlaybackFailureKind', {
  unreachable: 'unreachable',
  refused: 'refused',
  gone: 'gone',
  unsupportedFormat: 'unsupported',
  interrupted: 'interrupted',
  unknown: 'unknown',
});
export type PlaybackFailureKind = ValueOf<typeof PlaybackFailureKind>;

/**
 * Three of the visible states match a `PlayerControlsRevealReason`: `explicitTap` goes with
 * `visibleByExplicitTap`. `visiblePinnedByOverlay` has no such reason.
 */
export const PlayerControlsVisibilityState = enumeration('PlayerControlsVisibilityState', [
  'hidden',
  'visibleByPointerActivity',
  'visibleByExplicitTap',
  'visibleByWindowRefocus',
  'visiblePinnedByOverlay',
]);
export type PlayerControlsVisibilityState = ValueOf<typeof PlayerControlsVisibilityState>;

export const PlayerControlsRevealReason = enumeration('PlayerControlsRevealReason', [
  'pointerActivity',
  'explicitTap',
  'windowRefocus',
]);
export type PlayerControlsRevealReason = ValueOf<typeof PlayerControlsRevealReason>;

export const PlayerTapZone = enumeration('PlayerTapZone', ['left', 'center', 'right']);
export type PlayerTapZone = ValueOf<typeof PlayerTapZone>;

/**
 * `none` is a value of its own, so a tap without effect needs no undefined.
 */
export const PlayerTapAction = enumeration('PlayerTapAction', [
  'toggleControls',
  'playPause',
  'seekBackward',
  'seekForward',
  'fullscreen',
  'none',
]);
export type PlayerTapAction = ValueOf<typeof PlayerTapAction>;

export const NativePlayerState = enumeration('NativePlayerState', [
  'idle',
  'buffering',
  'ready',
  'playing',
  'paused',
  'ended',
]);
export type NativePlayerState = ValueOf<typeof NativePlayerState>;

export const NativePlayerResultReason = enumeration('NativePlayerResultReason', [
  'userClosed',
  'completed',
  'nextEpisode',
  'previousEpisode',
  'sourceSwitch',
  'episodePicker',
  'navigate',
  'error',
]);
export type NativePlayerResultReason = ValueOf<typeof NativePlayerResultReason>;
