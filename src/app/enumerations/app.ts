/*
 * Names the closed sets of values for the app's shell: surface, language, start-up, notices and
 * the look of shared components. All are given as lists, so the text of a value is its name, and
 * renaming one also changes what `fromText` accepts. The order of a list is kept in `values`.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

/**
 * The order is fixed by a test, which expects `values` to be mobile, desktop, tv.
 */
export const AppSurface = enumeration('AppSurface', ['mobile', 'desktop', 'tv']);
export type AppSurface = ValueOf<typeof AppSurface>;

/**
 * Reading is exact, so a full tag such as `fr-CA` is no match; it has to be cut down to its
 * language first.
 */
export const OrvyLocale = enumeration('OrvyLocale', ['fr', 'en']);
export type OrvyLocale = ValueOf<typeof OrvyLocale>;

/**
 * `decideBackAction` uses the declaration in `back/decide_back_action.ts`, which has the same four
 * values. A value added here alone is unknown there.
 */
export const BackAction = enumeration('BackAction', [
  'pop',
  'exitLiveFullscreen',
  'goHome',
  'unhandled',
]);
export type BackAction = ValueOf<typeof BackAction>;

export const ProfileBootStatus = enumeration('ProfileBootStatus', [
  'ready',
  'selectionRequired',
  'pinRequired',
]);
export type ProfileBootStatus = ValueOf<typeof ProfileBootStatus>;

/**
 * Shares `ready` with `ProfileBootStatus`, but the two sets are otherwise different, so a status
 * of one can't stand for the other.
 */
export const StartupProfileSyncStatus = enumeration('StartupProfileSyncStatus', [
  'idle',
  'syncing',
  'ready',
  'failedUsable',
]);
export type StartupProfileSyncStatus = ValueOf<typeof StartupProfileSyncStatus>;

export const MaintenanceOutcome = enumeration('MaintenanceOutcome', [
  'success',
  'offline',
  'failed',
]);
export type MaintenanceOutcome = ValueOf<typeof MaintenanceOutcome>;

export const ActivityPillPhase = enumeration('ActivityPillPhase', ['idle', 'running', 'done']);
export type ActivityPillPhase = ValueOf<typeof ActivityPillPhase>;

export const AppActivityCategory = enumeration('AppActivityCategory', ['sync', 'epg']);
export type AppActivityCategory = ValueOf<typeof AppActivityCategory>;

export const AppNotificationKind = enumeration('AppNotificationKind', ['success', 'error']);
export type AppNotificationKind = ValueOf<typeof AppNotificationKind>;

export const BrandTone = enumeration('BrandTone', ['color', 'mono', 'light', 'dark', 'low']);
export type BrandTone = ValueOf<typeof BrandTone>;

export const BrandLogoMode = enumeration('BrandLogoMode', ['icon', 'wordmark']);
export type BrandLogoMode = ValueOf<typeof BrandLogoMode>;

/**
 * Listed from smallest to largest, an order that `values` passes on.
 */
export const BrandLoaderSize = enumeration('BrandLoaderSize', ['xs', 'sm', 'md', 'lg', 'xl']);
export type BrandLoaderSize = ValueOf<typeof BrandLoaderSize>;

/**
 * Wider than `OrvyNoteTone`, which has no `invite` or `error`; a state's tone has to be mapped
 * before it can serve as a note's.
 */
export const OrvyStateTone = enumeration('OrvyStateTone', [
  'neutral',
  'invite',
  'warning',
  'error',
]);
export type OrvyStateTone = ValueOf<typeof OrvyStateTone>;

export const OrvyStateDensity = enumeration('OrvyStateDensity', [
  'page',
  'sliver',
  'section',
  'compact',
  'banner',
  'overlay',
]);
export type OrvyStateDensity = ValueOf<typeof OrvyStateDensity>;

/**
 * Shares no value with `OrvyDesktopActionTone`, so neither can be passed where the other is
 * expected.
 */
export const OrvyActionTone = enumeration('OrvyActionTone', ['neutral', 'destructive']);
export type OrvyActionTone = ValueOf<typeof OrvyActionTone>;

export const OrvyDesktopActionTone = enumeration('OrvyDesktopActionTone', ['primary', 'ghost']);
export type OrvyDesktopActionTone = ValueOf<typeof OrvyDesktopActionTone>;

export const OrvyNoteTone = enumeration('OrvyNoteTone', ['neutral', 'warning']);
export type OrvyNoteTone = ValueOf<typeof OrvyNoteTone>;
