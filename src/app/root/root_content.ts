/*
 * Turns the boot state into what fills the screen, and decides when the pages of a router may be
 * kept. Each build first follows the session and the active profile, then reads the boot state,
 * and only then picks a router. Sign-ins and sign-outs are counted in an epoch, and each routed
 * kind remembers the epoch it was last shown in. A kind that comes back in another epoch gets a
 * new router.
 */
import { accountSessionProvider } from '../../account/auth/account_session.ts';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import type { Router } from '../../platform/navigator/router.ts';
import {
  Notifier,
  notifierProvider,
  type Provider,
  sameValue,
} from '../../platform/providers/providers.ts';
import { appRouterProvider } from '../routes/app_router.tsx';
import { onboardingRouterProvider } from '../routes/onboarding_router.tsx';
import { profileSelectionRouterProvider } from '../routes/profile_selection_router.tsx';
import {
  type BootState,
  type GateBootState,
  isRouted,
  type RoutedBootState,
} from './boot/boot_state.ts';
import { bootStateProvider } from './boot/boot_state_provider.ts';
import { runningTasksProvider } from './running_tasks.ts';

/** What fills the screen: the pages of a router, or a gate. */
export type RootContent =
  | { readonly bootState: RoutedBootState; readonly router: Router }
  | { readonly bootState: GateBootState; readonly router?: undefined };

/** Remembers across boot states what the routers need: who was signed in when each was last shown. */
export class RootContentNotifier extends Notifier<RootContent> {
  /** Whether the app itself was shown since the last sign-out. */
  private bootShown = false;
  /**
   * Goes up at each change between signed in and signed out, in either direction, so signing out
   * and in again adds two.
   */
  private signedOutEpoch = 0;
  /**
   * Undefined until the first build, so that the state found there does not count as a change.
   */
  private lastSignedOut: boolean | undefined;
  private lastBootState: BootState | undefined;
  private profileId: string | undefined;
  /** The last profile that used the app. */
  private pagesProfileId: string | undefined;
  /**
   * The epoch in which each routed kind was last shown. A kind without an entry is taken as
   * current, so its first showing throws nothing away.
   */
  private readonly bootEpochs = new Map<BootState['kind'], number>();

  build(): RootContent {
    // Must come before the boot state is read: a sign-out clears bootShown, which is handed over
    // there.
    this.followSession();
    this.followProfile();
    const bootState = this.ref.watch(bootStateProvider(!this.bootShown));
    const previous = this.lastBootState;
    this.lastBootState = bootState;
    this.keepTasks(bootState);
    if (!isRouted(bootState)) return { bootState };

    if (bootState.kind === 'ready') this.bootShown = true;
    const routerProvider = routerProviderOf(bootState);
    const epoch = this.bootEpochs.get(bootState.kind) ?? this.signedOutEpoch;
    // Written on every routed build. Somebody who signs in while the app stays on the screen moves
    // its entry from 0 to 1, and the pages are kept, now and after a later gate.
    this.bootEpochs.set(bootState.kind, this.signedOutEpoch);
    // Pages of somebody else must not come back.
    if (epoch !== this.signedOutEpoch && previous?.kind !== bootState.kind) {
      // The gate has a router for each pinProfileId, so the whole family is named here and not
      // just the current member. This must precede the watch below, which would otherwise hand out
      // the old router.
      this.ref.invalidate(
        bootState.kind === 'profileGate' ? profileSelectionRouterProvider : routerProvider,
      );
    }
    return { bootState, router: this.ref.watch(routerProvider) };
  }

  private followSession(): void {
    // A session without a value counts as signed out. Watching only this answer spares a build
    // when other parts of the session change.
    const signedOut = this.ref.watch(accountSessionProvider, ({ value }) => value === undefined);
    if (signedOut) this.bootShown = false;
    if (this.lastSignedOut !== undefined && signedOut !== this.lastSignedOut) this.signedOutEpoch++;
    this.lastSignedOut = signedOut;
  }

  /** Whoever is chosen in place of the app finds no pages of another profile, nor what plays there. */
  private followProfile(): void {
    // Has to be read before the next line overwrites the profile.
    const wasNobody = this.profileId === undefined;
    this.profileId = this.ref.watch(activeProfileProvider, (profile) => profile?.id);
    if (this.profileId === undefined) return;
    // The first profile has no predecessor and is compared with itself, so nothing is invalidated
    // for it.
    const { pagesProfileId = this.profileId } = this;
    this.pagesProfileId = this.profileId;
    if (wasNobody && pagesProfileId !== this.profileId) this.ref.invalidate(appRouterProvider);
  }

  private keepTasks({ kind }: BootState): void {
    const isSurfaceKnown = this.ref.watch(surfaceDetectionProvider, ({ hasValue }) => hasValue);
    const isHeldUp = kind === 'onboarding' || kind === 'updateRequired' || kind === 'legalRequired';
    // In the first build that is ready, bootShown is still false, because build sets it after this
    // call. Both phases are then asked for together.
    if (isSurfaceKnown && !this.bootShown && !isHeldUp) this.keepRunning('beforeMainApp');
    if (kind === 'ready') this.keepRunning('withMainApp');
  }

  private keepRunning(phase: Parameters<typeof runningTasksProvider>[0]): void {
    // The listener does nothing; listening alone keeps the tasks of the phase running.
    this.ref.listen(runningTasksProvider(phase), () => undefined);
  }
}

export const rootContentProvider = notifierProvider<RootContent, RootContentNotifier>(
  RootContentNotifier,
  { equals: sameValue },
);

function routerProviderOf(bootState: RoutedBootState): Provider<Router> {
  if (bootState.kind === 'ready') return appRouterProvider;
  if (bootState.kind === 'onboarding') return onboardingRouterProvider;
  return profileSelectionRouterProvider(bootState.pinProfileId);
}
