import type { Profile } from '../../account/profiles/profile.ts';
import type { Router } from '../../platform/navigator/router.ts';

/** Changes a profile, or makes one. Ends when the editor is left. */
export function openProfileEditor(router: Router, profile?: Profile): Promise<unknown> {
  return profile
    ? router.push(`/profiles/${profile.id}/edit`, profile)
    : router.push('/profiles/new');
}
