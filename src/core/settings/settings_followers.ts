import { provider } from '../../platform/providers/providers.ts';

/** What other parts do when the user changed a setting. Nobody waits for it, and it never fails. */
export interface SettingsFollowers {
  /** Tells the backend that the signed-in user, if any, accepted the terms. */
  reportLegalAcceptance(): Promise<void>;
  /** Reads all guides anew. */
  refreshGuides(): Promise<void>;
}

/** Silent by itself. The program's entry puts the real ones here, since they read the settings too. */
export const settingsFollowersProvider = provider<SettingsFollowers>(() => ({
  reportLegalAcceptance: async () => undefined,
  refreshGuides: async () => undefined,
}));
