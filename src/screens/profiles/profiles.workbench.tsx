/*
 * Lays out the avatars in a workbench grid, five to a row, to compare them at one size.
 */
import { AVATAR_KEYS } from '../../account/profiles/profile_avatars.ts';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { ProfileAvatar } from './profile_avatar.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Profiles: avatars',
    // One key is added by hand to the listed ones; its prefix `profile` has no palette of its own.
    render: () => (
      <div
        style={{ display: 'grid', gridTemplateColumns: 'repeat(5, 60px)', gap: 12, padding: 16 }}
      >
        {[...AVATAR_KEYS, 'profile_red'].map((avatarKey) => (
          <ProfileAvatar key={avatarKey} profile={{ name: 'Mia', avatarKey }} size={60} />
        ))}
      </div>
    ),
  },
];
