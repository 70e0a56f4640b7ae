import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

/** The kinds of records that the devices of an account share, by their names on the wire. */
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

const ACCOUNT_WIDE: readonly SyncEntity[] = ['source', 'profile', 'accountFlag', 'simklConnection'];

/** Whose data a synchronised kind is: everybody's of the account, or one profile's. */
export function scopeOf(entity: SyncEntity): SyncScope {
  return ACCOUNT_WIDE.includes(entity) ? 'account' : 'profile';
}
