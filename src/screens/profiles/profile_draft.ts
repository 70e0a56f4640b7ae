import { useState } from 'react';
import type { Profile } from '../../account/profiles/profile.ts';
import { defaultAvatarKeyForName } from '../../account/profiles/profile_avatars.ts';

/** A profile as it is being changed. Until a picture is chosen it keeps its own, or one that suits the name. */
export interface ProfileDraft {
  readonly name: string;
  readonly avatarKey: string;
  readonly setName: (name: string) => void;
  readonly setAvatarKey: (avatarKey: string) => void;
}

export function useProfileDraft(profile?: Pick<Profile, 'name' | 'avatarKey'>): ProfileDraft {
  const [name, setName] = useState(profile?.name ?? '');
  const [chosenKey, setAvatarKey] = useState<string>();
  const avatarKey = chosenKey ?? (profile?.avatarKey.trim() || defaultAvatarKeyForName(name));
  return { name, avatarKey, setName, setAvatarKey };
}
