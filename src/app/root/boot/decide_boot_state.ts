/*
 * Turns a set of flags into the one boot state to show, by asking gate after gate and returning at
 * the first that is closed. It reads nothing but its argument, so equal inputs give equal states.
 * Settings come first, then terms, updates, the session and onboarding, the profile and at last
 * the sync.
 */
import type { BootState } from './boot_state.ts';

export interface BootInputs {
  readonly settingsLoading: boolean;
  readonly settingsHasValue: boolean;
  /**
   * Can be there along with settingsHasValue, when a reload failed over older settings; the older
   * ones then count.
   */
  readonly settingsErrorText?: string;
  readonly legalAccepted: boolean;
  readonly updateLoading: boolean;
  readonly updateRequired: boolean;
  readonly secretsLocked: boolean;
  readonly sessionLoading: boolean;
  readonly signedIn: boolean;
  readonly onboardingLoading: boolean;
  readonly onboardingCompleted: boolean;
  /** Somebody signed in, and what comes next depends on the account. */
  readonly signInUnfinished: boolean;
  readonly profileSelected: boolean;
  readonly bootstrapLoading: boolean;
  /** The backend fails, and without it there is nothing to go on with. */
  readonly accountMissing: boolean;
  readonly profileBootLoading: boolean;
  readonly profileBootReady: boolean;
  readonly pinProfileId?: string;
  readonly syncPending: boolean;
}

/** The first gate that is closed decides, so their order matters. */
export function decideBootState(inputs: BootInputs): BootState {
  const { settingsHasValue, settingsErrorText } = inputs;
  // Asked before the error, so that a retry shows the loader instead of the failure it is trying
  // to get past.
  if (inputs.settingsLoading && !settingsHasValue) return { kind: 'loading' };
  if (settingsErrorText !== undefined && !settingsHasValue) {
    return { kind: 'failed', errorText: settingsErrorText };
  }
  // Stands before both update checks: with legalAccepted false and updateLoading true the terms
  // are shown, not the loader.
  if (!inputs.legalAccepted) return { kind: 'legalRequired' };
  if (inputs.updateLoading) return { kind: 'loading' };
  if (inputs.updateRequired) return { kind: 'updateRequired' };
  if (inputs.secretsLocked) return { kind: 'secretsLocked' };
  if (inputs.sessionLoading || inputs.onboardingLoading) return { kind: 'loading' };
  // Has to come before the onboarding check, or somebody who has just signed in would be sent back
  // into it. Without an account the loader would have nothing to end it, hence the profile gate.
  if (inputs.signInUnfinished) return { kind: inputs.accountMissing ? 'profileGate' : 'loading' };
  if (!inputs.onboardingCompleted) return { kind: 'onboarding' };
  // Guests skip this block, and so does a profile already selected, even if profileBootReady is
  // still false.
  if (inputs.signedIn && !inputs.profileSelected) {
    if (inputs.accountMissing) return { kind: 'profileGate' };
    if (inputs.profileBootLoading || inputs.bootstrapLoading) return { kind: 'loading' };
    if (!inputs.profileBootReady) {
      return { kind: 'profileGate', pinProfileId: inputs.pinProfileId };
    }
  }
  return inputs.syncPending ? { kind: 'loading' } : { kind: 'ready' };
}
