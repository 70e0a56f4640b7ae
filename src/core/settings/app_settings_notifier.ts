import {
  AsyncNotifier,
  AsyncValue,
  asyncNotifierProvider,
} from '../../platform/providers/providers.ts';
import { forgetVisitor } from '../analytics/visitor_id_store.ts';
import { applyCrashReportsSetting } from '../reporting/crash_reports.ts';
import { keyValueStoreProvider } from '../storage/key_value_store.ts';
import type { AppSettings } from './app_settings.ts';
import type { EpgGuide } from './epg_guide.ts';
import { localSettingsStoreProvider, type SettingChanges } from './local_settings_store.ts';
import type { DefaultVideoFit } from './setting_choices.ts';
import { settingsFollowersProvider } from './settings_followers.ts';

interface SaveOptions {
  /** Whether the backend's copy of the profile's settings follows. */
  readonly pushRemote?: boolean;
}

/** The user's settings, and the ways in which the user changes them. */
export class AppSettingsNotifier extends AsyncNotifier<AppSettings> {
  build(): Promise<AppSettings> {
    return this.ref.watch(localSettingsStoreProvider).load();
  }

  /** Changes what is named and answers all settings; ends when they are safe on this device. */
  async save(changes: SettingChanges, options?: SaveOptions): Promise<AppSettings> {
    const settings = await this.keep(changes, options);
    this.state = AsyncValue.data(settings);
    return settings;
  }

  /** The same for what may soon change again: the app hears of it only when it is saved. */
  async keep(
    changes: SettingChanges,
    { pushRemote = true }: SaveOptions = {},
  ): Promise<AppSettings> {
    const settings = await this.ref.read(localSettingsStoreProvider).saveAndQueueSync(changes);
    if (pushRemote) this.ref.read(settingsFollowersProvider).pushProfileSettings(changes);
    return settings;
  }

  async acceptLegal(): Promise<void> {
    const { crashReports } = await this.save({ legalAccepted: true }, { pushRemote: false });
    await applyCrashReportsSetting(crashReports);
    void this.ref.read(settingsFollowersProvider).reportLegalAcceptance();
  }

  async setCrashReports(wanted: boolean): Promise<void> {
    const { legalAccepted } = await this.save({ crashReports: wanted }, { pushRemote: false });
    await applyCrashReportsSetting(wanted && legalAccepted);
  }

  /** Who is no longer counted is also forgotten. */
  async setAudienceMeasurement(wanted: boolean): Promise<void> {
    await this.save({ audienceMeasurement: wanted }, { pushRemote: false });
    if (!wanted) await forgetVisitor(this.ref.read(keyValueStoreProvider));
  }

  async setEpgGuides(guides: readonly EpgGuide[]): Promise<void> {
    await this.save({ epgGuides: guides });
    void this.ref.read(settingsFollowersProvider).refreshGuides();
  }

  async setDefaultVideoFit(fit: DefaultVideoFit): Promise<void> {
    await this.save({ defaultVideoFit: fit });
  }
}

export const appSettingsProvider = asyncNotifierProvider(AppSettingsNotifier);
