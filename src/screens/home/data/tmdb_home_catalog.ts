/*
 * Loads the film database's part of the home and raises a flag when that takes longer than 3
 * seconds. With a backend, a load first arms the flag; success lowers it, resets the backoff and
 * plans a renewal, while failure plans another load after the next delay. Flag and backoff live in
 * providers of their own, so they carry over from one attempt to the next.
 */
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { ReconnectBackoff } from '../../../account/auth/reconnect_backoff.ts';
import { renewAfterHours, tmdbRepositoryProvider } from '../../../catalog/tmdb/tmdb_providers.ts';
import type { HomeCatalog, TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { hasBackendProvider } from '../../../core/backend/backend_url.ts';
import { cacheProviderFor } from '../../../core/environment/cache_provider_for.ts';
import { appSurfaceOf } from '../../../core/environment/surface_detection.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { appLocaleProvider } from '../../../core/texts/app_locale.ts';
import { prefetchArtwork } from '../../../orvy_design/artwork/prefetch_artwork.ts';
import {
  asyncProvider,
  Notifier,
  notifierProvider,
  provider,
  type Reader,
} from '../../../platform/providers/providers.ts';

/** Whoever comes back to the home soon finds it as it was. */
export const HOME_KEPT_MS = 10 * 60 * 1000;

const EMPTY: HomeCatalog = { rows: [] };

/** The film database takes longer than people wait for it. */
export class HomeCatalogSlowFlag extends Notifier<boolean> {
  static readonly patienceMs = 3000;
  private cancel?: () => void;

  build(): boolean {
    this.ref.onDispose(() => this.cancel?.());
    return false;
  }

  arm(): void {
    // Retries arm it again: a running countdown goes on and a raised flag stays up, so the
    // patience counts from the first attempt.
    if (this.cancel || this.state) return;
    this.cancel = this.ref.read(timerProvider)(HomeCatalogSlowFlag.patienceMs, () => {
      this.cancel = undefined;
      this.state = true;
    });
  }

  markLoaded(): void {
    this.cancel?.();
    this.cancel = undefined;
    this.state = false;
  }
}

export const homeCatalogSlowProvider = notifierProvider(HomeCatalogSlowFlag);

export const homeCatalogBackoffProvider = provider(() => new ReconnectBackoff());

/** What the film database offers. While somebody is on the home, a failure is followed by another attempt. */
export const tmdbHomeCatalogProvider = asyncProvider<HomeCatalog>(
  async (ref) => {
    cacheProviderFor(ref, HOME_KEPT_MS);
    const locale = ref.watch(appLocaleProvider);
    // Returned before the flag is armed, so a home without a backend is never slow, and its empty
    // value counts as an answer.
    if (!(await ref.watch(hasBackendProvider.future))) return EMPTY;
    const backoff = ref.read(homeCatalogBackoffProvider);
    const slowFlag = ref.read(homeCatalogSlowProvider.notifier);
    slowFlag.arm();
    try {
      const catalog = await ref.watch(tmdbRepositoryProvider).homeCatalog(locale);
      backoff.reset();
      slowFlag.markLoaded();
      renewAfterHours(ref);
      // An answer says that the network is back.
      if (ref.exists(accountSessionProvider)) {
        void ref.read(accountSessionProvider.notifier).reconnectNow();
      }
      prefetchHero(ref, catalog.heroItem);
      return catalog;
    } catch (error) {
      // A load that a newer one has replaced must not plan a retry of its own.
      if (ref.isCurrent) {
        const startTimer = ref.read(timerProvider);
        // Disposal cancels the timer, so a retry doesn't fire after the provider is gone or has
        // been loaded again by other means.
        ref.onDispose(startTimer(backoff.nextDelayMs(), () => ref.invalidateSelf()));
      }
      // Passed on so that the provider holds an error, which is what switches the home to the
      // local rows.
      throw error;
    }
  },
  { auto: true },
);

/** In the form in which the surface shows it. */
function prefetchHero(providers: Reader, hero: TmdbListItem | undefined): void {
  if (!hero) return;
  const { posterUrl, backdropUrl } = hero;
  const isUpright = appSurfaceOf(providers) === 'mobile';
  // Phones prefer the poster and other surfaces the backdrop; each falls back to the other picture
  // when its own is missing.
  prefetchArtwork(providers, isUpright ? (posterUrl ?? backdropUrl) : (backdropUrl ?? posterUrl));
}
