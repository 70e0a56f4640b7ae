/*
 * Names the values used in synchronisation, playback leases, profiles, Simkl and onboarding, and
 * tells which synchronised kinds belong to the whole account. Where a list is given, a value's
 * text is its own name; where a record is given, the right side is the text. Constant and type
 * share a name, so one import serves both as value and as type.
 */
import { enumeration, type ValueOf } from './enumeration.ts';

/**
 * Code uses the left side, stored or sent text the right: `liveGroup` is written as `live_group`.
 * Renaming a key is a matter of code, but changing a text makes older data unreadable.
 */
export const SyncEntity = enumeration('SyncEntity', {
  favorite: 'favorite',
  progress: 'progress',
  liveGroup: 'live_group',
  setting: 'setting',
  liveLastChannel: 'live_last_channel',
  zapHistory: 'zap_history',
  epgBinding: 'epg_binding',
  source: 'source',
  profile: 'profile',
  accountFlag: 'account_flag',
  simklConnection: 'simkl_connection',
});
export type SyncEntity = ValueOf<typeof SyncEntity>;

export const SyncScope = enumeration('SyncScope', ['account', 'profile']);
export type SyncScope = ValueOf<typeof SyncScope>;

export const SyncAction = enumeration('SyncAction', ['put', 'delete']);
export type SyncAction = ValueOf<typeof SyncAction>;

export const SyncOpStatus = enumeration('SyncOpStatus', ['applied', 'superseded', 'rejected']);
export type SyncOpStatus = ValueOf<typeof SyncOpStatus>;

/**
 * Given as a list, so `pendingUpsert` is also its text, with no underscore form.
 */
export const SyncState = enumeration('SyncState', ['synced', 'pendingUpsert', 'pendingDelete']);
export type SyncState = ValueOf<typeof SyncState>;

export const PlaybackLeaseKind = enumeration('PlaybackLeaseKind', {
  playerMain: 'player_main',
});
export type PlaybackLeaseKind = ValueOf<typeof PlaybackLeaseKind>;

export const RememberedProtectedProfileMode = enumeration('RememberedProtectedProfileMode', [
  'promptPin',
  'returnToSelector',
]);
export type RememberedProtectedProfileMode = ValueOf<typeof RememberedProtectedProfileMode>;

export const SimklFeature = enumeration('SimklFeature', {
  scrobbling: 'scrobbling',
  historyImport: 'history_import',
  historyExport: 'history_export',
  playbackImport: 'playback_import',
  watchlist: 'watchlist',
});
export type SimklFeature = ValueOf<typeof SimklFeature>;

export const OnboardingFlowPath = enumeration('OnboardingFlowPath', [
  'none',
  'signIn',
  'signUp',
  'guest',
]);
export type OnboardingFlowPath = ValueOf<typeof OnboardingFlowPath>;

/** Whose data a synchronised kind is: everybody's of the account, or one profile's. */
export function scopeOf(entity: SyncEntity): SyncScope {
  // A kind missing from this list counts as `profile`, and the compiler won't point it out. A new
  // account-wide kind must be added here: `source` gives `account`, `favorite` gives `profile`.
  const accountWide: readonly SyncEntity[] = [
    'source',
    'profile',
    'accountFlag',
    'simklConnection',
  ];
  return accountWide.includes(entity) ? 'account' : 'profile';
}
