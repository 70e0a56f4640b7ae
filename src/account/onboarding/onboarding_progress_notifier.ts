import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
} from '../../platform/providers/providers.ts';
import type { OnboardingFlowPath } from './onboarding_progress.ts';
import { NO_ONBOARDING_PROGRESS, type OnboardingProgress } from './onboarding_progress.ts';
import { onboardingProgressStoreProvider } from './onboarding_progress_store.ts';

export class OnboardingProgressNotifier extends AsyncNotifier<OnboardingProgress> {
  build(): Promise<OnboardingProgress> {
    return this.ref.watch(onboardingProgressStoreProvider).readCurrent();
  }

  /** Ends when it is safe on this device. Where it can't be stored, people go on and are asked again at the next start. */
  async save(progress: OnboardingProgress): Promise<void> {
    // What is still being read would win.
    await this.state.future.catch(() => undefined);
    this.state = AsyncValue.data(progress);
    try {
      await this.ref.read(onboardingProgressStoreProvider).write(progress);
    } catch (error) {
      reportHandledError(error, { message: 'Failed to save the progress of the onboarding' });
    }
  }

  /** For the end of a session. It shows at once, or the app would let a guest in until it is stored. */
  startOver(): Promise<void> {
    this.state = AsyncValue.data(NO_ONBOARDING_PROGRESS);
    return this.save(NO_ONBOARDING_PROGRESS);
  }

  /** Shows what another device did. While it loads the app would close. */
  async reload(): Promise<void> {
    try {
      const progress = await this.ref.read(onboardingProgressStoreProvider).readCurrent();
      this.state = AsyncValue.data(progress);
    } catch {
      // What was known stays true.
    }
  }

  /** The newcomer needs the onboarding no more. */
  completeOnboarding(flowPath?: OnboardingFlowPath): Promise<void> {
    const progress = this.state.value ?? NO_ONBOARDING_PROGRESS;
    return this.save({ ...progress, flowPath: flowPath ?? progress.flowPath, completed: true });
  }
}

export const onboardingProgressProvider = asyncNotifierProvider(OnboardingProgressNotifier);
