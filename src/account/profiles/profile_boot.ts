import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';

export const ProfileBootStatus = enumeration('ProfileBootStatus', [
  'ready',
  'selectionRequired',
  'pinRequired',
]);
export type ProfileBootStatus = ValueOf<typeof ProfileBootStatus>;

/** Whether a profile must be chosen before the app opens. */
export interface ProfileBootState {
  readonly status: ProfileBootStatus;
  /** With `pinRequired`: the remembered profile whose PIN is asked. */
  readonly profileId?: string;
}

export class ProfileBootNotifier extends AsyncNotifier<ProfileBootState> {
  build(): ProfileBootState {
    return { status: 'ready' };
  }
}

export const profileBootProvider = asyncNotifierProvider(ProfileBootNotifier);
