/*
 * Turns the text of a signed answer into typed fields for the policy, the installer and the pages.
 * Reading is lenient where a fallback leads to a harmless outcome, and leaves the judgement to the
 * policy, which decides whether the manifest counts and whether it is an update. The signed
 * original travels along in the result, because the installer passes that on to the host instead
 * of the parsed fields.
 */
import { parseJsonObject } from '../core/backend/read_answer.ts';
import { enumeration, type ValueOf } from '../core/enumeration/enumeration.ts';
import type { OrvyLocale } from '../core/texts/orvy_locale.ts';
import type { SignedManifest } from '../platform/host/updates.ts';
import {
  numberMember,
  optionalObject,
  requiredText,
  textMember,
} from '../platform/json/json_object.ts';

export const AppUpdatePlatform = enumeration('AppUpdatePlatform', [
  'android',
  'macos',
  'windows',
  'linux',
]);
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
 * The keys are the values used in code, the texts are how a manifest spells them:
 * 'manual_installer' is read as 'manualInstaller'.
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

/** What the maker tells of a version. */
export interface AppUpdateManifest {
  readonly platform: AppUpdatePlatform | undefined;
  /**
   * An unreadable text gives undefined. The context of this app always has a distribution, so such
   * a manifest is refused as meant for another app.
   */
  readonly distribution: AppUpdateDistribution | undefined;
  readonly channel: string;
  readonly availability: AppUpdateAvailability;
  readonly version: string;
  /**
   * A missing build becomes -1, which lies below the 0 that the store starts from, so the policy
   * refuses it as older than known.
   */
  readonly build: number;
  /**
   * Undefined when unreadable: the policy then sees no update, yet the answer still counts and its
   * build is remembered.
   */
  readonly transport: AppUpdateTransport | undefined;
  /** Of the package, or of the page that offers it. */
  readonly url: string;
  /** What is new. */
  readonly notes: Readonly<Record<OrvyLocale, string>>;
  /** What it was read from: the host trusts nothing else. */
  readonly signed: SignedManifest;
}

/**
 * Does not look at the signature itself; the service calls this only after isSigned has accepted
 * the same object.
 */
export function readAppUpdateManifest(signed: SignedManifest): AppUpdateManifest {
  const json = parseJsonObject(signed.payload);
  const notes = optionalObject(json, 'notes');
  return {
    platform: AppUpdatePlatform.fromText(json.platform),
    distribution: AppUpdateDistribution.fromText(json.distribution),
    channel: requiredText(json, 'channel'),
    availability: AppUpdateAvailability.fromText(json.availability, 'none'),
    version: requiredText(json, 'version'),
    build: numberMember(json, 'build', -1),
    transport: AppUpdateTransport.fromText(json.transport),
    url: textMember(json, 'url', ''),
    notes: { en: textMember(notes, 'en', ''), fr: textMember(notes, 'fr', '') },
    signed,
  };
}
