import { provider } from '../../platform/providers/providers.ts';
import type { AppSettings } from './app_settings.ts';
import type { SettingChange } from './synced_settings.ts';

/** What other parts do when the user changed a setting. Only the push may fail. */
export interface SettingsFollowers {
  queueSync(change: SettingChange): Promise<void>;
  /** To the backend's copy of the active profile's settings, when there is such a profile. */
  pushProfileSettings(settings: AppSettings): Promise<void>;
  /** Tells the backend of a signed-in user. */
  reportLegalAcceptance(): Promise<void>;
  /** Reads all guides anew. */
  refreshGuides(): Promise<void>;
}

const nothing = async (): Promise<void> => undefined;

/** Silent by itself. The program's entry puts the real ones here, since they read the settings too. */
export const settingsFollowersProvider = provider<SettingsFollowers>(() => ({
  queueSync: nothing,
  pushProfileSettings: nothing,
  reportLegalAcceptance: nothing,
  refreshGuides: nothing,
}));
