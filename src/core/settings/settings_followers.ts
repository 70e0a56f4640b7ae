import { provider } from '../../platform/providers/providers.ts';
import type { AppSettings } from './app_settings.ts';

/** What other parts do when the user changed a setting. Nobody waits for it, and it never fails. */
export interface SettingsFollowers {
  /** Tells the backend that the signed-in user, if any, accepted the terms. */
  reportLegalAcceptance(): Promise<void>;
  /** Sends them to the backend's copy of the active profile, when there is one. */
  pushProfileSettings(settings: AppSettings): void;
  /** Reads all guides anew. */
  refreshGuides(): Promise<void>;
}

/** Silent by itself: the app hands in the real ones. */
export const settingsFollowersProvider = provider<SettingsFollowers>(() => ({
  reportLegalAcceptance: async () => undefined,
  pushProfileSettings: () => undefined,
  refreshGuides: async () => undefined,
}));
