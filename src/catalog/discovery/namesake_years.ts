/*
 * Looks up the years in which other titles of the same name came out. The exported function turns
 * away ids that yield no film database number, then waits through `askUntilWhole` for the provider
 * below, which searches by title and filters what comes back. An empty set means either that there
 * is no namesake or that nothing was learned, and a caller can't tell which.
 */
import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import { comparableName } from '../../titles/names/comparable_name.ts';
import { tmdbIdFromContentId } from '../tmdb/media_key.ts';
import { renewAfterHours, tmdbRepositoryProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import { askUntilWhole } from './title_facts.ts';

/** Enough for the next episode. */
const KEPT_MS = 2 * 60 * 60 * 1000;

interface NamedTitle {
  readonly mediaType: TmdbMediaType;
  readonly contentId: string;
  readonly title: string;
}

/** When other titles of this name came out, as far as the film database tells. */
export async function watchNamesakeYears(
  ref: Ref,
  title: NamedTitle,
): Promise<ReadonlySet<number>> {
  // Among those found nobody could tell which is the title itself.
  if (tmdbIdFromContentId(title.contentId) === undefined) return new Set();
  const years = await askUntilWhole(ref, namesakeYearsProvider(title), {
    what: 'namesakes',
    // Whatever set arrives is a full answer, an empty one too.
    isWhole: () => true,
    select: (known) => known,
  });
  return years ?? new Set();
}

const namesakeYearsProvider = family(({ mediaType, contentId, title }: NamedTitle) =>
  asyncProvider<ReadonlySet<number>>(
    async (ref) => {
      cacheProviderFor(ref, KEPT_MS);
      renewAfterHours(ref);
      const tmdb = ref.watch(tmdbRepositoryProvider);
      const found = await tmdb.search(ref.watch(appLocaleProvider), title);
      // The wanted name and each found one are compared in the same form, so differences that
      // `comparableName` removes don't hide a namesake.
      const name = comparableName(title);
      const namesakes = found.filter(
        (one) =>
          one.mediaType === mediaType &&
          one.key !== contentId &&
          comparableName(one.title) === name,
      );
      return new Set(namesakes.map(({ year }) => Number(year)));
    },
    { auto: true },
  ),
);
