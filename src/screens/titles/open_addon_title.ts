import { tmdbRepositoryProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';
import { homeResolvingItemProvider } from './resolving_title.ts';

/** Addons know titles by their IMDb ids: the film database tells which one it is. */
export function openAddonTitle(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
): Promise<void> {
  return providers.read(homeResolvingItemProvider.notifier).resolve(page, title.key, async () => {
    const locale = providers.read(appLocaleProvider);
    const found = await providers
      .read(tmdbRepositoryProvider)
      .search(locale, title.key)
      .catch(() => []);
    const known = found.find(({ mediaType }) => mediaType === title.mediaType) ?? found[0];
    return () => openRemoteTitleDetails(page, known ?? title);
  });
}
