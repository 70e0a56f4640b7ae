/*
 * Names the values that pages and their parts choose between: phases of loading, modes of a form,
 * steps of a flow and kinds of a line or choice. Apart from `LegalPage` they are lists, so each
 * name is also its text. A switch over one of these types can be checked by the compiler for
 * missing cases, which helps when a value is added.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

export const OrvySearchSuggestionKind = enumeration('OrvySearchSuggestionKind', [
  'catalog',
  'live',
]);
export type OrvySearchSuggestionKind = ValueOf<typeof OrvySearchSuggestionKind>;

export const SeriesPlayTargetKind = enumeration('SeriesPlayTargetKind', [
  'resume',
  'next',
  'start',
  'rewatch',
]);
export type SeriesPlayTargetKind = ValueOf<typeof SeriesPlayTargetKind>;

export const EpisodeOption = enumeration('EpisodeOption', [
  'toggleWatched',
  'previousWatched',
  'seasonWatched',
  'restart',
  'sources',
]);
export type EpisodeOption = ValueOf<typeof EpisodeOption>;

/**
 * Three phases of one page; `DeviceQrPhase` also has `loading` and `error` but no `ready`.
 */
export const TvDetailPhase = enumeration('TvDetailPhase', ['loading', 'error', 'ready']);
export type TvDetailPhase = ValueOf<typeof TvDetailPhase>;

/**
 * `noMatchM3uOnly` stands apart from `noMatch`, so code that tests for `noMatch` alone misses it.
 */
export const NoStreamReason = enumeration('NoStreamReason', [
  'sourceIndexing',
  'sourceUnhealthy',
  'noMatchM3uOnly',
  'noMatch',
]);
export type NoStreamReason = ValueOf<typeof NoStreamReason>;

export const SourceLineKind = enumeration('SourceLineKind', ['searching', 'resolved', 'empty']);
export type SourceLineKind = ValueOf<typeof SourceLineKind>;

/**
 * The same three values in the same order as `AppSurface`, so a surface can be passed here
 * unchanged while both lists agree.
 */
export const OrvySourceFilterSurface = enumeration('OrvySourceFilterSurface', [
  'mobile',
  'desktop',
  'tv',
]);
export type OrvySourceFilterSurface = ValueOf<typeof OrvySourceFilterSurface>;

export const LiveDefaultView = enumeration('LiveDefaultView', ['channels', 'guide']);
export type LiveDefaultView = ValueOf<typeof LiveDefaultView>;

export const LiveTheaterIdleKind = enumeration('LiveTheaterIdleKind', [
  'firstRun',
  'conflict',
  'stopped',
  'error',
]);
export type LiveTheaterIdleKind = ValueOf<typeof LiveTheaterIdleKind>;

export const ProfileSelectionPageMode = enumeration('ProfileSelectionPageMode', [
  'startup',
  'inApp',
]);
export type ProfileSelectionPageMode = ValueOf<typeof ProfileSelectionPageMode>;

export const AccountFormMode = enumeration('AccountFormMode', ['login', 'register']);
export type AccountFormMode = ValueOf<typeof AccountFormMode>;

export const PasswordResetStep = enumeration('PasswordResetStep', ['request', 'sent', 'code']);
export type PasswordResetStep = ValueOf<typeof PasswordResetStep>;

export const OnboardingHeadlineTone = enumeration('OnboardingHeadlineTone', ['section', 'hero']);
export type OnboardingHeadlineTone = ValueOf<typeof OnboardingHeadlineTone>;

export const DeviceQrPhase = enumeration('DeviceQrPhase', [
  'loading',
  'waiting',
  'approved',
  'denied',
  'expired',
  'error',
]);
export type DeviceQrPhase = ValueOf<typeof DeviceQrPhase>;

/**
 * The notice is the odd one: its text is `legal`, while the other two have their names as texts.
 * `LegalPage.fromText('legal')` gives `notice`.
 */
export const LegalPage = enumeration('LegalPage', {
  notice: 'legal',
  terms: 'terms',
  privacy: 'privacy',
});
export type LegalPage = ValueOf<typeof LegalPage>;

export const SettingsSection = enumeration('SettingsSection', [
  'account',
  'sources',
  'liveGroups',
  'playback',
  'simkl',
  'language',
  'privacy',
  'advanced',
  'about',
]);
export type SettingsSection = ValueOf<typeof SettingsSection>;

/**
 * Not the same as `NextEpisodeTiming`: `atEnd` here is `end` there, and `off` has no counterpart,
 * so it must be handled before a choice is turned into a timing.
 */
export const NextEpisodeChoice = enumeration('NextEpisodeChoice', ['atEnd', 'beforeEnd', 'off']);
export type NextEpisodeChoice = ValueOf<typeof NextEpisodeChoice>;

/**
 * `export` and `import` are plain strings here, though both are reserved words; they can't become
 * variable names.
 */
export const WizardStep = enumeration('WizardStep', ['loading', 'export', 'import', 'done']);
export type WizardStep = ValueOf<typeof WizardStep>;
