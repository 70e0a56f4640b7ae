import { provider } from '../../platform/providers/providers.ts';
import type { SettingChanges } from './local_settings_store.ts';

/** What other parts do when the user changed a setting. Nobody waits for it, and it never fails. */
export interface SettingsFollowers {
  /** Tells the backend that the signed-in user, if any, accepted the terms. */
  reportLegalAcceptance(): Promise<void>;
  /** Has the backend's copy of the active profile follow, when there is one. */
  pushProfileSettings(changes: SettingChanges): void;
  /** Reads all guides anew. */
  refreshGuides(): Promise<void>;
}

/** Silent by itself: the app hands in the real ones. */
export const settingsFollowersProvider = provider<SettingsFollowers>(() => ({
  reportLegalAcceptance: async () => undefined,
  pushProfileSettings: () => undefined,
  refreshGuides: async () => undefined,
}));
