/*
 * Runs the decision about the root's content in a provider container of its own, without a page,
 * while a test changes the inputs by hand. Each input is a cell: a notifier that can be written
 * to, and an override that makes the original provider follow it. A test writes through `set`,
 * which settles the content at once, and then looks at `content`; the clock is in its hands too,
 * through `time`.
 */
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { NO_ONBOARDING_PROGRESS } from '../../../account/onboarding/onboarding_progress.ts';
import { onboardingProgressProvider } from '../../../account/onboarding/onboarding_progress_notifier.ts';
import { profileBootProvider } from '../../../account/profiles/profile_boot.ts';
import { profileSessionProvider } from '../../../account/profiles/profile_session.ts';
import { startupProfileSyncProvider } from '../../../account/sync/startup_profile_sync.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../../core/environment/surface_detection.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import type { AccountSession } from '../../../core/session/account_session.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import {
  asyncProvider,
  AsyncValue,
  Notifier,
  notifierProvider,
  override,
  type Provider,
  provider,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import {
  appUpdateControllerProvider,
  NOTHING_KNOWN,
} from '../../../updates/app_update_controller.ts';
import { isPlayingProvider } from '../is_playing.ts';
import { type RootContent, rootContentProvider } from '../root_content.ts';

/**
 * Starts at the value it was made with and changes only when `set` is called.
 */
class CellNotifier<T> extends Notifier<T> {
  constructor(private readonly initial: T) {
    super();
  }
  build(): T {
    return this.initial;
  }
  set(value: T): void {
    this.state = value;
  }
}

/** Stands in for a provider; the test sets what its owner would. */
function cell<T>(original: Provider<T>, initial: T) {
  // Two providers take the place of one: the notifier can be written to, and the replacement has
  // the plain provider type that the override asks for. As the replacement watches the notifier, a
  // write reaches whatever depends on the original.
  const source = notifierProvider<T, CellNotifier<T>>(() => new CellNotifier(initial));
  const replacement = provider<T>((ref) => ref.watch(source));
  return { source, override: override(original, replacement) };
}

/** The decisions of the root for a guest who is through, over inputs that can be changed. */
export function startRoot() {
  const time = new FakeTime();
  // The casts let a value be partial: the settings have `legalAccepted` and nothing else, so a
  // decision that came to read another setting would find it undefined here.
  const cells = {
    settings: cell(appSettingsProvider, AsyncValue.data({ legalAccepted: true } as AppSettings)),
    session: cell(accountSessionProvider, AsyncValue.data<AccountSession | undefined>(undefined)),
    onboarding: cell(
      onboardingProgressProvider,
      AsyncValue.data({ ...NO_ONBOARDING_PROGRESS, completed: true }),
    ),
    profileBoot: cell(profileBootProvider, AsyncValue.data({ status: 'ready' })),
    profile: cell(profileSessionProvider, AsyncValue.data(undefined)),
    startupSync: cell(startupProfileSyncProvider, { status: 'idle' }),
    isPlaying: cell(isPlayingProvider, false),
    update: cell(appUpdateControllerProvider, AsyncValue.data(NOTHING_KNOWN)),
  };
  // The surface is fixed to the TV and has no cell, so `set` cannot change it.
  const container = new ProviderContainer({
    overrides: [
      ...time.overrides,
      ...Object.values(cells).map((one) => one.override),
      override(
        surfaceDetectionProvider,
        asyncProvider<AppSurface>(() => 'tv'),
      ),
    ],
  });
  // Keeps the content in use between the reads of a test; the listener itself has nothing to do.
  container.listen(rootContentProvider, () => undefined);

  type Cells = typeof cells;
  // Takes the value type from the cell's own notifier, so `set('isPlaying', true)` compiles and
  // `set('isPlaying', 'yes')` does not.
  type ValueOf<Name extends keyof Cells> =
    Cells[Name]['source'] extends Provider<infer Value> ? Value : never;
  return {
    time,
    get content(): RootContent {
      return container.read(rootContentProvider);
    },
    set<Name extends keyof Cells>(name: Name, value: ValueOf<Name>): void {
      // For a name known only as a type parameter, the compiler cannot match notifier and value,
      // hence the cast to `unknown`. The signature has already checked the pair.
      const source = cells[name].source as ReturnType<typeof cell<unknown>>['source'];
      container.read(source.notifier).set(value);
      // Each change is decided on by itself, as in the running app.
      container.read(rootContentProvider);
    },
  };
}
