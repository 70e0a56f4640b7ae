import { provider } from '../../platform/providers/providers.ts';

/** Who watches. */
export interface Profile {
  readonly id: string;
  readonly name: string;
  readonly avatarKey: string;
}

/** The profile that the app runs for; none for a guest. */
export const activeProfileProvider = provider<Profile | undefined>(() => undefined);
