/*
 * A focusable tile for the TV rail with the profile's avatar, its name for speech, and a push to
 * the profile selection on top of the current page. It needs a profile; TvShell leaves it out for
 * a guest.
 */
import type { Profile } from '../../account/profiles/profile.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { ProfileAvatar } from '../../screens/profiles/profile_avatar.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import styles from './tv_rail_profile.module.css';

/** Who watches, in the rail: leads to the other profiles. */
export function TvRailProfile({ profile }: { profile: Profile }) {
  const router = useRouter();
  return (
    <TvFocusable
      region="tv-rail"
      label="rail:profile"
      spokenName={profile.name}
      borderRadius={22}
      onSelect={() => void router.push('/profiles/select')}
    >
      <div className={styles.tile}>
        <ProfileAvatar profile={profile} size={32} />
      </div>
    </TvFocusable>
  );
}
