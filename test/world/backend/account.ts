import { BackendRecords } from './records.ts';

export interface BackendProfile {
  readonly id: string;
  name: string;
  avatarKey: string;
  readonly isDefault: boolean;
  /** Asked at every select. */
  pin?: string;
  lastSelectedAt?: string;
  /** As a device told them last, all at once. */
  settings: Readonly<Record<string, unknown>>;
}

/** What the backend may do for a user at Simkl. */
export interface SimklLink {
  readonly userName: string;
  /** By the names of the wire. */
  readonly features: Readonly<Record<string, unknown>>;
  readonly isLegacy?: boolean;
  readonly needsReauth?: boolean;
  readonly lastSyncAt?: string;
  /** Titles that the user has seen, as Simkl knows them. */
  readonly seen: readonly Readonly<Record<string, unknown>>[];
}

interface AccountUser {
  readonly id: string;
  readonly email: string;
  email_verified: boolean;
  readonly created_at: string;
}

/** All that the backend knows of one of its users. */
export class BackendAccount {
  readonly user: AccountUser;
  readonly profiles: BackendProfile[] = [];
  readonly records = new BackendRecords();
  readonly settings = { limit_playback_to_one_device_at_a_time: false };
  simkl?: SimklLink;

  constructor(
    id: string,
    email: string,
    public password: string,
  ) {
    this.user = { id, email, email_verified: true, created_at: '2026-01-05T18:30:00Z' };
  }

  addProfile(id: string, name: string, pin?: string): BackendProfile {
    const isDefault = this.profiles.length === 0;
    const profile = { id, name, avatarKey: 'profile_blue', isDefault, pin, settings: {} };
    this.profiles.push(profile);
    return profile;
  }
}

export function profileJson(profile: BackendProfile) {
  return {
    id: profile.id,
    name: profile.name,
    avatar_key: profile.avatarKey,
    is_protected: profile.pin !== undefined,
    is_default: profile.isDefault,
    last_selected_at: profile.lastSelectedAt,
  };
}
