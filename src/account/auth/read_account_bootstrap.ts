import type { AccountUser } from '../../core/session/account_session.ts';
import {
  isJsonObject,
  type JsonObject,
  listMember,
  objectMember,
  optionalObject,
  optionalWholeNumber,
} from '../../platform/json/json_object.ts';
import { readRemoteSource } from '../../sources/records/read_remote_source.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { type Profile, readProfile } from '../profiles/profile.ts';
import { readAccountUser } from './account_user.ts';

/** What the backend tells of an account at once. */
export interface AccountBootstrap {
  readonly user: AccountUser;
  readonly profiles: readonly Profile[];
  /** As the backend keeps them. */
  readonly accountSettings: JsonObject;
  /** None in the copy that the device keeps. */
  readonly sources: readonly SourceRecord[];
  /** Devices that used the account lately. */
  readonly recentDeviceCount?: number;
}

export function readAccountBootstrap(json: JsonObject): AccountBootstrap {
  return {
    user: readAccountUser(objectMember(json, 'user')),
    profiles: listMember(json, 'profiles').filter(isJsonObject).map(readProfile),
    accountSettings: optionalObject(json, 'account_settings'),
    sources: listMember(json, 'sources').filter(isJsonObject).map(readRemoteSource),
    recentDeviceCount: optionalWholeNumber(json, 'recent_device_count'),
  };
}
