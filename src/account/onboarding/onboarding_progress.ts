/*
 * Describes how far a newcomer has come, reads that from untyped JSON and merges two states of it.
 * What is missing or malformed counts as not done, so reading needs no check beforehand.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';

export const OnboardingFlowPath = enumeration('OnboardingFlowPath', [
  'none',
  'signIn',
  'signUp',
  'guest',
]);
export type OnboardingFlowPath = ValueOf<typeof OnboardingFlowPath>;

/** How far a newcomer has come. */
export interface OnboardingProgress {
  readonly flowPath: OnboardingFlowPath;
  readonly sourcesVisited: boolean;
  readonly profilesVisited: boolean;
  readonly completed: boolean;
}

export const NO_ONBOARDING_PROGRESS: OnboardingProgress = {
  flowPath: 'none',
  sourcesVisited: false,
  profilesVisited: false,
  completed: false,
};

export function onboardingProgressFromJson(json: JsonObject): OnboardingProgress {
  // Only a literal `true` counts: "yes", 1 or a missing field gives false.
  return {
    flowPath: OnboardingFlowPath.fromText(json['flowPath'], 'none'),
    sourcesVisited: json['sourcesVisited'] === true,
    profilesVisited: json['profilesVisited'] === true,
    completed: json['completed'] === true,
  };
}

/** What was done on either device is done. */
export function mergeOnboardingProgress(
  current: OnboardingProgress,
  incoming: OnboardingProgress,
): OnboardingProgress {
  // A step that is done on one side stays done. The incoming flow path wins unless it is 'none':
  // 'guest' merged with 'signUp' gives 'signUp', but 'guest' merged with 'none' stays 'guest'.
  return {
    flowPath: incoming.flowPath === 'none' ? current.flowPath : incoming.flowPath,
    sourcesVisited: current.sourcesVisited || incoming.sourcesVisited,
    profilesVisited: current.profilesVisited || incoming.profilesVisited,
    completed: current.completed || incoming.completed,
  };
}
