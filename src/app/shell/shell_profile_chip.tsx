/*
 * Shows the active profile's avatar as a button. It pushes the profile selection on top of the
 * current page, so that going back returns there.
 */
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { PressScaleSurface } from '../../orvy_design/controls/press_scale_surface.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { ProfileAvatar } from '../../screens/profiles/profile_avatar.tsx';

/**
 * Half of it, 18, is the corner radius, which rounds the pressable surface to a circle.
 */
const SIZE = 36;

/** Who watches, and the way to let somebody else; nothing for a guest. */
export function ShellProfileChip() {
  const router = useRouter();
  const profile = useProvider(activeProfileProvider);
  if (!profile) return null;
  return (
    <PressScaleSurface
      isFocusable
      cornerRadius={SIZE / 2}
      label={profile.name}
      onTap={() => void router.push('/profiles/select')}
    >
      <ProfileAvatar profile={profile} size={SIZE} />
    </PressScaleSurface>
  );
}
