import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import type { Ref } from '../../platform/providers/providers.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { tmdbIdFromContentId } from '../tmdb/media_key.ts';
import { tmdbRepositoryProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbMediaType } from '../tmdb/tmdb_titles.ts';

/** When other titles of this name came out, as far as the film database tells. */
export async function findNamesakeYears(
  ref: Ref,
  mediaType: TmdbMediaType,
  contentId: string,
  title: string,
): Promise<ReadonlySet<number>> {
  // Among those found nobody could tell which is the title itself.
  if (tmdbIdFromContentId(contentId) === undefined) return new Set();
  try {
    const found = await ref.read(tmdbRepositoryProvider).search(ref.read(appLocaleProvider), title);
    const name = comparableName(title);
    const namesakes = found.filter(
      (one) =>
        one.mediaType === mediaType && one.key !== contentId && comparableName(one.title) === name,
    );
    return new Set(namesakes.map(({ year }) => Number(year)));
  } catch (error) {
    console.log(`[Orvy] namesakes fetch failed: ${shortErrorText(error)}`);
    return new Set();
  }
}
