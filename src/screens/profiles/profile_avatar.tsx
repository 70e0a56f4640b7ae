import type { Profile } from '../../account/profiles/profile.ts';
import styles from './profile_avatar.module.css';

interface ProfileAvatarProps {
  readonly profile: Pick<Profile, 'name' | 'avatarKey'>;
  /** Its width and height, in logical pixels. */
  readonly size: number;
}

/** The picture of a profile, in a ring. */
export function ProfileAvatar({ profile, size }: ProfileAvatarProps) {
  const [initial = ''] = profile.name.trim().toUpperCase();
  return (
    <div
      className={styles.avatar}
      style={{ width: size, height: size, fontSize: size / 2 }}
      aria-hidden
    >
      {initial}
    </div>
  );
}
