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
  /** One of its names, in any language. */
  readonly name: string;
}

/** The other titles of a name. */
export interface Namesakes {
  /** When they came out. */
  readonly years: ReadonlySet<number>;
  /** Whether the film database has told: there may be others else. */
  readonly areKnown: boolean;
}

export const NO_NAMESAKES: Namesakes = { years: new Set(), areKnown: true };
export const UNKNOWN_NAMESAKES: Namesakes = { years: new Set(), areKnown: false };

/** What the film database tells of others that are called so. */
export async function watchNamesakes(ref: Ref, title: NamedTitle): Promise<Namesakes> {
  // Among those found nobody could tell which is the title itself.
  if (tmdbIdFromContentId(title.contentId) === undefined) return UNKNOWN_NAMESAKES;
  const years = await askUntilWhole(ref, namesakeYearsProvider(title), {
    what: 'namesakes',
    isWhole: () => true,
    select: (known) => known,
  });
  return years ? { years, areKnown: true } : UNKNOWN_NAMESAKES;
}

const namesakeYearsProvider = family(({ mediaType, contentId, title, name }: NamedTitle) =>
  asyncProvider<ReadonlySet<number>>(
    async (ref) => {
      cacheProviderFor(ref, KEPT_MS);
      renewAfterHours(ref);
      const tmdb = ref.watch(tmdbRepositoryProvider);
      const found = await tmdb.search(ref.watch(appLocaleProvider), name);
      // One that is called like the title, and found by this name of it, too, shares both.
      const names = [title, name].map(comparableName);
      const namesakes = found.filter(
        (one) =>
          one.mediaType === mediaType &&
          one.key !== contentId &&
          [one.title, one.originalTitle].some((own) => own && names.includes(comparableName(own))),
      );
      return new Set(namesakes.map(({ year }) => Number(year)));
    },
    { auto: true },
  ),
);
