import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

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

/** Whose data a synchronised kind is: everybody's of the account, or one profile's. */
export function scopeOf(entity: SyncEntity): SyncScope {
  const accountWide: readonly SyncEntity[] = [
    'source',
    'profile',
    'accountFlag',
    'simklConnection',
  ];
  return accountWide.includes(entity) ? 'account' : 'profile';
}
