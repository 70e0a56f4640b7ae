import type { AppSettings } from '../../core/settings/app_settings.ts';
import {
  type AppSettingsNotifier,
  appSettingsProvider,
} from '../../core/settings/app_settings_notifier.ts';
import type { SettingChanges } from '../../core/settings/local_settings_store.ts';
import { useErrorSnackBar } from '../../orvy_design/pages/use_error_snack_bar.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';

/** The settings, for pages that are shown only once those are loaded. */
export function useAppSettings(): AppSettings {
  const settings = useProvider(appSettingsProvider, ({ value }) => value);
  if (!settings) throw new Error('The settings are not loaded yet.');
  return settings;
}

/** Changes settings; says so when they can't be saved. */
export function useSettingsChange(): {
  readonly save: (changes: SettingChanges) => void;
  /** For changes with a way of their own. */
  readonly change: (work: (notifier: AppSettingsNotifier) => Promise<unknown>) => void;
} {
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const change = (work: (notifier: AppSettingsNotifier) => Promise<unknown>): void => {
    work(providers.read(appSettingsProvider.notifier)).catch(showErrorSnackBar);
  };
  return { change, save: (changes) => change((notifier) => notifier.save(changes)) };
}
