import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';

/** The profile that the app runs for. */
export interface ProfileSession {
  readonly profileId: string;
}

export class ProfileSessionNotifier extends AsyncNotifier<ProfileSession | undefined> {
  build(): ProfileSession | undefined {
    return undefined;
  }
}

export const profileSessionProvider = asyncNotifierProvider(ProfileSessionNotifier);
