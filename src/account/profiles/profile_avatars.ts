import { fnv1a31 } from '../../core/letters/fnv1a31.ts';
import type { Profile } from './profile.ts';

const PALETTES = ['ember', 'ocean', 'mint', 'sunset', 'midnight', 'signal'] as const;
const NUMBERS = ['01', '02', '03', '04', '05'];

/** The pictures that a profile can have; the first part names their colours. */
export const AVATAR_KEYS: readonly string[] = PALETTES.flatMap((palette) =>
  NUMBERS.map((number) => `${palette}_${number}`),
);

/** Profiles that never chose a picture share a key that names none: those go by their name. */
export function shownAvatarKey({ name, avatarKey }: Pick<Profile, 'name' | 'avatarKey'>): string {
  return AVATAR_KEYS.includes(avatarKey) ? avatarKey : defaultAvatarKeyForName(name);
}

/** What a name gets until somebody chooses: the same on every device. */
export function defaultAvatarKeyForName(name: string): string {
  const text = name.trim();
  const index = text === '' ? 0 : fnv1a31(text) % AVATAR_KEYS.length;
  return AVATAR_KEYS[index] ?? '';
}
