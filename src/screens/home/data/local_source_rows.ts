/*
 * Builds up to two rows for the home, films and series, from what the search index holds of the
 * reachable sources. For each kind it reads the newest entries in growing looks until enough may
 * be shown, groups them into titles and turns the first 24 into items. A change of the catalogue
 * revision, the languages or the adult setting builds the rows anew. Sources or entries that can't
 * be read count as empty, and a row without items is left out.
 */
import { isForEverybody } from '../../../catalog/search/is_for_everybody.ts';
import { groupLocalEntries } from '../../../catalog/search/local_catalog_group.ts';
import { findShownHabits } from '../../../catalog/search/shown_name.ts';
import type { SearchIndexRepository } from '../../../catalog/search_index/search_index_repository.ts';
import { streamSearchContextProvider } from '../../../catalog/search_index/stream_search_context.ts';
import type { HomeRow } from '../../../catalog/tmdb/tmdb_titles.ts';
import { cacheProviderFor } from '../../../core/environment/cache_provider_for.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { asyncProvider } from '../../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import { catalogRevisionProvider } from '../../../sources/progress/catalog_revision.ts';
import { isIndexedKind } from '../../../sources/records/source_kind.ts';
import { reachableSourcesProvider } from '../../../sources/store/active_sources.ts';
import { looksAdult } from '../../../titles/channels/adult_names.ts';
import { viewerLanguageProvider } from '../../../titles/language/viewer_language.ts';
import { HOME_KEPT_MS } from './tmdb_home_catalog.ts';

const ROW_SIZE = 24;
/** Several versions of a title make one item. */
const FIRST_LOOK = 144;
/** For sources that list what nobody asked for first. */
const SECOND_LOOK = 1152;

type Kind = 'movie' | 'series';

interface LocalRowsQuery {
  readonly sourceIds: readonly string[];
  readonly preferredLanguage: string;
  readonly showAdult: boolean;
}

/** What the user's own sources brought last. The home never shows an error for it. */
export const localSourceRowsProvider = asyncProvider<readonly HomeRow[]>(
  async (ref) => {
    cacheProviderFor(ref, HOME_KEPT_MS);
    ref.watch(catalogRevisionProvider);
    const context = ref.watch(streamSearchContextProvider);
    const texts = lookupOrvyL10n(ref.watch(uiLocaleProvider)).home;
    const preferredLanguage = ref.watch(viewerLanguageProvider);
    const showAdult = ref.watch(
      appSettingsProvider,
      ({ value }) => value?.showAdultContent ?? false,
    );
    const sources = await ref.watch(reachableSourcesProvider.future).catch(() => []);
    const indexed = sources.filter(({ type }) => isIndexedKind(type));
    const query = { preferredLanguage, showAdult, sourceIds: indexed.map(({ id }) => id) };
    const rows = await Promise.all([
      loadRow(context.index, 'movie', query, { id: 'local-movies', title: texts.sourceMovies }),
      loadRow(context.index, 'series', query, { id: 'local-series', title: texts.sourceSeries }),
    ]);
    return rows.filter(({ items }) => items.length > 0);
  },
  { auto: true },
);

async function loadRow(
  index: SearchIndexRepository,
  kind: Kind,
  query: LocalRowsQuery,
  name: Pick<HomeRow, 'id' | 'title'>,
): Promise<HomeRow> {
  const entries = await loadShownEntries(index, kind, query).catch(() => []);
  // The cut comes after the split by country, so the 24 count finished items and not raw entries.
  const groups = [...groupLocalEntries(entries).values()]
    .flatMap((group) => group.byCountry())
    .slice(0, ROW_SIZE);
  const picked = groups.map((group) => group.pickEntry(query.preferredLanguage));
  const habitOf = await findShownHabits(index, picked);
  // The entries were picked from these groups in the same order, so each place has its entry.
  const items = groups.map((group, place) => group.toListItem(picked[place]!, habitOf));
  return { ...name, items };
}

async function loadShownEntries(
  index: SearchIndexRepository,
  kind: Kind,
  { sourceIds, showAdult }: LocalRowsQuery,
): Promise<readonly SearchIndexEntry[]> {
  for (const limit of [FIRST_LOOK, SECOND_LOOK]) {
    const entries = await loadNewestEntries(index, kind, sourceIds, limit);
    if (showAdult) return entries;
    const shown = entries.filter(isForEverybody);
    // Fewer entries than the limit mean that the index has no more. With 144 adult titles in front
    // of 60 others, the first look is full but shows none; the second gets 204 of 1152 and returns
    // the 60.
    if (entries.length < limit || shown.length >= FIRST_LOOK) return shown;
  }
  // Large panels have thousands of titles for adults in a row.
  const hiddenGroups = (await index.groupsOf(kind, sourceIds)).filter(looksAdult);
  // Leaving the groups out within the query lets the limit count other titles; filtering
  // afterwards would only see the same 1152 entries again.
  const entries = await loadNewestEntries(index, kind, sourceIds, SECOND_LOOK, hiddenGroups);
  // Still needed, as a title for adults can sit in a group with a harmless name or in none.
  return entries.filter(isForEverybody);
}

/** Of all sources together, the last indexed first. */
async function loadNewestEntries(
  index: SearchIndexRepository,
  kind: Kind,
  sourceIds: readonly string[],
  limit: number,
  hiddenGroups?: readonly string[],
): Promise<readonly SearchIndexEntry[]> {
  // Each source is asked for the full limit because one alone may hold all the newest. Two sources
  // at 144 give up to 288 entries, which are sorted together and cut to 144.
  const lists = await Promise.all(
    sourceIds.map((id) => index.newestEntries(kind, id, limit, hiddenGroups)),
  );
  return lists
    .flat()
    .toSorted((a, b) => b.lastIndexedAt.getTime() - a.lastIndexedAt.getTime())
    .slice(0, limit);
}
