/*
 * Opens the page of an addon's title, as the film database knows it where possible. The search for
 * the title's key runs inside the shared resolving notifier, which drops its outcome once another
 * title is pressed or the page is covered.
 */
import { tmdbRepositoryProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';
import { homeResolvingItemProvider } from './resolving_title.ts';

const PATIENCE_MS = 3000;

/** The film database has more to tell than addons, if it knows the title by its IMDb id. */
export function openAddonTitle(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
): Promise<void> {
  return providers.read(homeResolvingItemProvider.notifier).resolve(page, title.key, async () => {
    const locale = providers.read(appLocaleProvider);
    const search = providers.read(tmdbRepositoryProvider).search(locale, title.key);
    const startTimer = providers.read(timerProvider);
    // A rejected search counts as one without results, so the addon's own title still opens.
    const found = await limitWait(startTimer, PATIENCE_MS, search).catch(() => []);
    // The same kind wins over the order of the results; with only a film found for a pressed
    // series, the film is taken.
    const known = found.find(({ mediaType }) => mediaType === title.mediaType) ?? found[0];
    return () => openRemoteTitleDetails(page, known ?? title);
  });
}
