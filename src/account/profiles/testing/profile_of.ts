/*
 * Builds profiles and sessions for tests from just an id, which serves as the name too; given
 * changes win over the defaults.
 */
import type { Profile } from '../profile.ts';
import { localProfileSession, type ProfileSession } from '../read_profile_session.ts';

export function profileOf(id: string, changes: Partial<Profile> = {}): Profile {
  return {
    id,
    name: id,
    avatarKey: 'profile_red',
    isProtected: false,
    isDefault: false,
    ...changes,
  };
}

export function profileSessionOf(id: string): ProfileSession {
  return localProfileSession(profileOf(id));
}
