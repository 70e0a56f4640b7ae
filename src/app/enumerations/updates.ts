/*
 * Names the values that describe an app update, from platform and distribution to the phase of its
 * installation.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

export const AppUpdatePlatform = enumeration('AppUpdatePlatform', ['android', 'macos', 'windows']);
export type AppUpdatePlatform = ValueOf<typeof AppUpdatePlatform>;

export const AppUpdateDistribution = enumeration('AppUpdateDistribution', [
  'private',
  'play',
  'direct',
  'store',
]);
export type AppUpdateDistribution = ValueOf<typeof AppUpdateDistribution>;

export const AppUpdateAvailability = enumeration('AppUpdateAvailability', [
  'none',
  'optional',
  'required',
]);
export type AppUpdateAvailability = ValueOf<typeof AppUpdateAvailability>;

/**
 * The texts follow no single pattern: `playStore` is `play_store`, but `appInstaller` is
 * `appinstaller`. Don't derive them from the names.
 */
export const AppUpdateTransport = enumeration('AppUpdateTransport', {
  apk: 'apk',
  playStore: 'play_store',
  sparkle: 'sparkle',
  appInstaller: 'appinstaller',
  manualInstaller: 'manual_installer',
  storeRedirect: 'store_redirect',
});
export type AppUpdateTransport = ValueOf<typeof AppUpdateTransport>;

/**
 * `completed` and `failed` are separate ends, so waiting for `completed` alone would miss a
 * failure.
 */
export const AppUpdateInstallPhase = enumeration('AppUpdateInstallPhase', [
  'idle',
  'preparing',
  'downloading',
  'verifying',
  'openingInstaller',
  'waitingUserAction',
  'completed',
  'failed',
]);
export type AppUpdateInstallPhase = ValueOf<typeof AppUpdateInstallPhase>;
