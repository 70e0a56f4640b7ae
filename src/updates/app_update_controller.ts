import { enumeration, type ValueOf } from '../core/enumeration/enumeration.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../platform/providers/providers.ts';

export const AppUpdateAvailability = enumeration('AppUpdateAvailability', [
  'none',
  'optional',
  'required',
]);
export type AppUpdateAvailability = ValueOf<typeof AppUpdateAvailability>;

export interface AppUpdateCheckResult {
  readonly availability: AppUpdateAvailability;
}

export interface AppUpdateState {
  /** None before the first check has ended. */
  readonly checkResult?: AppUpdateCheckResult;
  readonly isBusy: boolean;
}

/** What is known of newer versions. */
export class AppUpdateController extends AsyncNotifier<AppUpdateState> {
  build(): AppUpdateState {
    return { isBusy: false };
  }

  /** Without an update service there is nobody to ask. */
  async checkNow(): Promise<void> {}
}

export const appUpdateControllerProvider = asyncNotifierProvider(AppUpdateController);
