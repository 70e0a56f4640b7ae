import type { Reader } from '../../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { leavingAccountProvider } from '../maintenance/leaving_account.ts';
import type { OnboardingFlowPath, OnboardingProgress } from './onboarding_progress.ts';
import { onboardingProgressProvider } from './onboarding_progress_notifier.ts';

/** Where a newcomer goes on: the first step that was not visited. */
export function onboardingLocation(progress: OnboardingProgress, hasBackend: boolean): string {
  const { flowPath, sourcesVisited, profilesVisited } = progress;
  // Without a server for accounts the welcome page has nothing to choose.
  if (flowPath === 'none') return hasBackend ? '/' : '/sources';
  if (!sourcesVisited) return '/sources';
  return flowPath === 'signUp' && !profilesVisited ? '/profiles' : '/';
}

/**
 * Leads on from the welcome page; whoever has sources needs no step for them. A new account names its
 * first profile, also when somebody creates it who has used the app for long.
 */
export async function enterOnboarding(
  providers: Reader,
  flowPath: Exclude<OnboardingFlowPath, 'none'>,
): Promise<void> {
  const onboarding = providers.read(onboardingProgressProvider.notifier);
  const { completed } = await providers.read(onboardingProgressProvider.future);
  if (completed && flowPath !== 'signUp') return;
  // Those of an account that is just leaving are nobody's.
  await providers.read(leavingAccountProvider).whenGone;
  const sources = await providers.read(sourcesRepositoryProvider).listSources();
  const sourcesVisited = completed || sources.length > 0;
  await onboarding.save(afterSources({ flowPath, sourcesVisited }));
}

/** For the end of the step that asks for sources, wherever it is reached. */
export async function continueOnboardingAfterSources(providers: Reader): Promise<void> {
  const begun = await providers.read(onboardingProgressProvider.future);
  // Without a server for accounts nobody chose a way.
  const flowPath = begun.flowPath === 'none' ? 'guest' : begun.flowPath;
  const progress = afterSources({ flowPath, sourcesVisited: true });
  await providers.read(onboardingProgressProvider.notifier).save(progress);
}

/** Only a new account has another step. */
function afterSources({
  flowPath,
  sourcesVisited,
}: Pick<OnboardingProgress, 'flowPath' | 'sourcesVisited'>): OnboardingProgress {
  const completed = sourcesVisited && flowPath !== 'signUp';
  return { flowPath, sourcesVisited, profilesVisited: false, completed };
}
