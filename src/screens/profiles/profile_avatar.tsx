/*
 * Draws the picture of a profile from its avatar key: the whole key seeds the generated face, and
 * the part before the first underscore picks the colours.
 */
import Avatar from 'boring-avatars';
import type { Profile } from '../../account/profiles/profile.ts';
import { shownAvatarKey } from '../../account/profiles/profile_avatars.ts';
import styles from './profile_avatar.module.css';

interface ProfileAvatarProps {
  readonly profile: Pick<Profile, 'name' | 'avatarKey'>;
  /** Its width and height, in logical pixels. */
  readonly size: number;
}

/**
 * A key such as `ocean_2` would find the entry `ocean`. A prefix without an entry gives undefined,
 * which leaves the colours to the library's default.
 */
const PALETTES = new Map([
  ['ember', ['#d90416', '#ff7a3d', '#ffc46b', '#5c1010', '#ffe8d6']],
  ['ocean', ['#0b6fb8', '#39b8e6', '#b7ecff', '#0a2f5c', '#ffd9a0']],
  ['mint', ['#12a37f', '#6fe0b7', '#e2fff0', '#0c4a43', '#ffcf70']],
  ['sunset', ['#ff5d6c', '#ff9a62', '#ffd37a', '#7a2a6b', '#fff0dc']],
  ['midnight', ['#3b3fa8', '#7c6cf0', '#c9c2ff', '#171a45', '#ffb8d2']],
  ['signal', ['#f2b705', '#ff5a1f', '#1fb5a6', '#26304a', '#fff6d8']],
]);

/** The picture of a profile, in a ring. */
export function ProfileAvatar({ profile, size }: ProfileAvatarProps) {
  const key = shownAvatarKey(profile);
  // Splitting a string gives at least one part, so the default is there for the type.
  const [palette = ''] = key.split('_');
  return (
    <div className={styles.avatar} style={{ width: size, height: size }} aria-hidden>
      <Avatar variant="beam" name={key} colors={PALETTES.get(palette)} size={size} />
    </div>
  );
}
