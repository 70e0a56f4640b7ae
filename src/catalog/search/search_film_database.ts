import { hasBackendProvider } from '../../core/backend/backend_url.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { Ref } from '../../platform/providers/providers.ts';
import { tmdbRepositoryProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';

/** What the film database finds under these words. Without a backend there is none to ask. */
export async function searchFilmDatabase(ref: Ref, words: string): Promise<TmdbListItem[]> {
  const tmdb = ref.watch(tmdbRepositoryProvider);
  const locale = ref.watch(appLocaleProvider);
  return (await ref.watch(hasBackendProvider.future)) ? tmdb.search(locale, words) : [];
}
