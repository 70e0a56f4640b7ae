/** What the app can show now, condensed from all that must be known before a page. */
export type BootState = RoutedBootState | GateBootState;

/** Shown by a router of its own. */
export type RoutedBootState = BootReady | BootProfileGate | BootOnboarding;

/** Shown by one screen that lets nobody pass. */
export type GateBootState =
  | BootUpdateRequired
  | BootLegalRequired
  | BootFailed
  | BootSecretsLocked
  | BootLoading;

interface BootReady {
  readonly kind: 'ready';
}

interface BootProfileGate {
  readonly kind: 'profileGate';
  /** The remembered profile whose PIN is asked. */
  readonly pinProfileId?: string;
}

interface BootOnboarding {
  readonly kind: 'onboarding';
}

interface BootUpdateRequired {
  readonly kind: 'updateRequired';
}

interface BootLegalRequired {
  readonly kind: 'legalRequired';
}

/** The settings can't be loaded. */
interface BootFailed {
  readonly kind: 'failed';
  readonly errorText: string;
}

/** Who is signed in can't be told, since the key ring of the system doesn't answer. */
interface BootSecretsLocked {
  readonly kind: 'secretsLocked';
}

interface BootLoading {
  readonly kind: 'loading';
}

export function isRouted(state: BootState): state is RoutedBootState {
  return state.kind === 'ready' || state.kind === 'profileGate' || state.kind === 'onboarding';
}
