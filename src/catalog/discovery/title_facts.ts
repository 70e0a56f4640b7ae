import { type AsyncProvider, type Ref, watchPart } from '../../platform/providers/providers.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import { parseMediaKey } from '../tmdb/media_key.ts';
import { alternativeTitlesProvider } from '../tmdb/tmdb_providers.ts';
import type { TmdbMediaType, TmdbTitleDetails } from '../tmdb/tmdb_titles.ts';
import { isOutOfReach } from './is_out_of_reach.ts';
import type { StreamSearch } from './stream_search.ts';

/** None when the film database doesn't know the title or can't be reached. */
export async function watchOtherTitles(
  ref: Ref,
  search: StreamSearch,
  id: string,
  mediaType: TmdbMediaType,
): Promise<readonly string[]> {
  if (!parseMediaKey(id)) return [];
  const names = alternativeTitlesProvider({ id, idProvider: 'tmdb', mediaType });
  const titles = await askUntilReached(ref, search, names, {
    what: 'other titles',
    isWhole: ({ isComplete }) => isComplete,
    select: (known) => known.titles,
  });
  return titles ?? [];
}

/** Its original title isn't among the others that the film database lists: only the details tell it. */
export async function withOriginalTitle(
  title: string,
  otherTitles: Promise<readonly string[]>,
  details: Promise<Pick<TmdbTitleDetails, 'originalTitle'> | undefined>,
): Promise<readonly string[]> {
  const [others, known] = await Promise.all([otherTitles, details]);
  const original = known?.originalTitle ?? title;
  return original === title || others.includes(original) ? others : [original, ...others];
}

/** What is to be known of a title's details; none as above. */
export async function watchDetails<Details extends TmdbTitleDetails, Part>(
  ref: Ref,
  search: StreamSearch,
  id: string,
  details: AsyncProvider<Details>,
  select: (details: Details) => Part,
): Promise<Part | undefined> {
  if (!parseMediaKey(id)) return undefined;
  return askUntilReached(ref, search, details, {
    what: 'imdbId',
    isWhole: ({ hasExternalIds }) => hasExternalIds,
    select,
  });
}

/** The same for what no page shows to be missing: there people would see each try. */
async function askUntilReached<Value, Part>(
  ref: Ref,
  { keepAsking }: StreamSearch,
  source: AsyncProvider<Value>,
  asked: Asked<Value, Part>,
): Promise<Part | undefined> {
  const known = await askUntilWhole(ref, source, asked);
  if (ref.isCurrent && isOutOfReach(ref.read(source).error)) {
    keepAsking(() => ref.read(source).isLoading || ref.invalidate(source));
  }
  return known;
}

interface Asked<Value, Part> {
  /** For the log. */
  readonly what: string;
  readonly isWhole: (value: Value) => boolean;
  readonly select: (value: Value) => Part;
}

/**
 * Asks again for what was lost before. Lost once more it is no change for those who watch, so that no
 * search begins anew because of it.
 */
export async function askUntilWhole<Value, Part>(
  ref: Ref,
  source: AsyncProvider<Value>,
  { what, isWhole, select }: Asked<Value, Part>,
): Promise<Part | undefined> {
  const { isLoading, hasError, value } = ref.read(source);
  if (!isLoading && (hasError || !isWhole(value as Value))) ref.invalidate(source);
  try {
    return await watchPart(ref, source, select);
  } catch (error) {
    console.log(`[Orvy] ${what} fetch failed: ${shortErrorText(error)}`);
    return undefined;
  }
}
