import { timerProvider } from '../core/environment/timer.ts';
import { errorText } from '../core/errors/error_text.ts';
import { AppErrorReporter } from '../core/reporting/report_handled_error.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
} from '../platform/providers/providers.ts';
import { type AppUpdateProgress, isUnderWay } from './app_update_installer.ts';
import {
  appUpdateInstallerProvider,
  appUpdateServiceProvider,
  appUpdateStateStoreProvider,
  hearsOfUpdatesProvider,
} from './app_update_providers.ts';
import type { AppUpdateCheckResult } from './app_update_service.ts';

/** Or the press on "Check for updates" would seem to do nothing. */
const BUSY_AT_LEAST_MS = 450;

export interface AppUpdateState {
  /** The last answer that counted; none before the first. */
  readonly checkResult?: AppUpdateCheckResult;
  /** Whether the backend is being asked. */
  readonly isBusy: boolean;
  /** Whether the last check brought nothing that counts. */
  readonly hasCheckFailed: boolean;
  readonly installation: AppUpdateProgress;
}

export const NOTHING_KNOWN: AppUpdateState = {
  isBusy: false,
  hasCheckFailed: false,
  installation: { phase: 'idle' },
};

/** What is known of newer versions, and how far one is on its way. */
export class AppUpdateController extends AsyncNotifier<AppUpdateState> {
  private checking: Promise<void> | undefined;

  async build(): Promise<AppUpdateState> {
    const { ref } = this;
    if (!(await ref.watch(hearsOfUpdatesProvider.future))) return NOTHING_KNOWN;
    // Only who had no choice last time waits: a silent backend would hold up each start.
    if (await ref.watch(appUpdateStateStoreProvider).wasRequired()) {
      return { ...NOTHING_KNOWN, ...(await this.ask()) };
    }
    void this.checkNow();
    return NOTHING_KNOWN;
  }

  /** All who ask meanwhile share one check. */
  checkNow(): Promise<void> {
    this.checking ??= this.check().finally(() => {
      this.checking = undefined;
    });
    return this.checking;
  }

  /** Brings the update that is offered to where the person goes on with it. */
  async startUpdate(): Promise<void> {
    const { checkResult, installation } = this.present;
    if (!checkResult?.manifest || isUnderWay(installation)) return;
    const tell = (progress: AppUpdateProgress): void => this.change({ installation: progress });
    try {
      await this.ref.read(appUpdateInstallerProvider).install(checkResult.manifest, tell);
    } catch (error) {
      console.log(`[OTA] Update failed: ${errorText(error)}`);
      AppErrorReporter.report(error, 'app_update');
      tell({ phase: 'failed' });
    }
  }

  private async check(): Promise<void> {
    await this.state.future.catch(() => undefined);
    if (!(await this.ref.read(hearsOfUpdatesProvider.future).catch(() => false))) return;
    // A state that loads again would close the app behind a loader.
    this.change({ isBusy: true });
    const startTimer = this.ref.read(timerProvider);
    const [found] = await Promise.all([
      this.ask(),
      new Promise<void>((resolve) => startTimer(BUSY_AT_LEAST_MS, resolve)),
    ]);
    const isAnother =
      found.checkResult?.manifest?.build !== this.present.checkResult?.manifest?.build;
    const isFree = !isUnderWay(this.present.installation);
    this.change({
      ...found,
      isBusy: false,
      ...(found.checkResult && isAnother && isFree && { installation: { phase: 'idle' } }),
    });
  }

  /** An answer that doesn't count changes nothing, like none at all. */
  private async ask(): Promise<Pick<AppUpdateState, 'checkResult' | 'hasCheckFailed'>> {
    try {
      const checkResult = await this.ref.read(appUpdateServiceProvider).check();
      console.log(`[OTA] ${checkResult.availability} ${checkResult.manifest?.version ?? ''}`);
      return { checkResult, hasCheckFailed: false };
    } catch (error) {
      console.log(`[OTA] No answer that counts: ${errorText(error)}`);
      return { hasCheckFailed: true };
    }
  }

  private get present(): AppUpdateState {
    return this.state.value ?? NOTHING_KNOWN;
  }

  private change(changes: Partial<AppUpdateState>): void {
    this.state = AsyncValue.data({ ...this.present, ...changes });
  }
}

export const appUpdateControllerProvider = asyncNotifierProvider(AppUpdateController);
