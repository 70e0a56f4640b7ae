/*
 * Answers a typed query by joining two searches: one of the film database and one of the index of
 * the user's own sources. The film database is asked first and answers while the index is read,
 * where the whole text is tried before looser terms. Its titles are then looked up in the index
 * once more, and both sets of entries are merged, ranked and published. If it is slow or fails,
 * the own titles are published alone, so one run may publish twice.
 */
import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { family, streamProvider } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import { viewerLanguageProvider } from '../../titles/language/viewer_language.ts';
import { buildSearchText, normalizeTitle } from '../../titles/names/normalize_title.ts';
import { isReleaseToken } from '../../titles/names/title_words.ts';
import type { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import type { HabitOf } from '../search_index/source_habits.ts';
import { streamSearchContextProvider } from '../search_index/stream_search_context.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';
import { findHeldTitles } from './find_held_titles.ts';
import { isFoundByEverybody } from './is_for_everybody.ts';
import { mergeAndRank } from './merge_and_rank.ts';
import { SearchQuery } from './rank_score.ts';
import { searchFilmDatabase } from './search_film_database.ts';
import { findShownHabits } from './shown_name.ts';
import { SourceAvailability } from './source_availability.ts';

const KEPT_MS = 60_000;
const PATIENCE_MS = 3_000;
/**
 * Holds for films and series separately, so a search can bring up to 256 entries.
 */
const MAX_ROWS = 128;
/** Asked for when titles for adults took places of the others. */
const MAX_ROWS_BEHIND_HIDDEN = 1_024;
const SHORTEST_WORD = 4;
/** Sources also write "SWAT" and "Spiderman". */
const SIGN_BETWEEN_LETTERS = /(?<=\S)[-.*](?=\S)/g;

/**
 * The films and series that answer what somebody typed. The user's own titles are shown also when the film
 * database fails, and without it for a while when it is slow. Only where there are none the search has failed.
 */
export const sourceAvailabilityProvider = family((query: string) =>
  streamProvider<SourceAvailability>(
    async (ref, publish) => {
      const typed = query.trim();
      if (typed === '') return publish(SourceAvailability.empty);
      const forget = cacheProviderFor(ref, KEPT_MS);
      ref.watch(settledCatalogRevisionProvider);
      // Started before anything is awaited, so that its waiting time overlaps with reading the
      // index.
      const known = searchFilmDatabase(ref, typed);
      // A failed answer must not stay cached for KEPT_MS, or the next search would get the old
      // error. The handler also matters because known is awaited much later: a rejection before
      // that would count as unhandled.
      known.catch(forget);
      const preferredLanguage = ref.watch(viewerLanguageProvider);
      const showAdult = ref.watch(
        appSettingsProvider,
        ({ value }) => value?.showAdultContent ?? false,
      );
      const context = ref.watch(streamSearchContextProvider);
      // Without sources the search goes on with the film database alone.
      const sources = await ref.watch(reachableSourcesProvider.future).catch(() => []);
      const wanted = SearchQuery.parse(typed);
      const sourceIds = sources.filter(({ type }) => isIndexedKind(type)).map(({ id }) => id);
      const own = await findEntries(context.index, sourceIds, typed, showAdult).catch(
        () => NOTHING,
      );
      const tell = (
        items: readonly TmdbListItem[],
        held: readonly SearchIndexEntry[] = [],
      ): void => {
        // An entry can be found by its words and again through the film database. It is passed on
        // once, by its id.
        const ids = new Set(own.entries.map(({ id }) => id));
        const entries = [...own.entries, ...held.filter(({ id }) => !ids.has(id))];
        const found = { known: items, entries, preferredLanguage, habitOf: own.habitOf };
        // Entries that have only some of the words no longer make the result a guess once the film
        // database has titles for the query.
        publish({
          ...mergeAndRank(wanted, found),
          areGuesses: own.areGuesses && items.length === 0,
        });
      };
      // The patience is counted from here, after the index was read, not from when the request
      // went out.
      const cancel = ref.read(timerProvider)(PATIENCE_MS, () => {
        // With no own titles nothing is published yet, since an empty result would look like a
        // finished search.
        if (own.entries.length > 0) tell([]);
      });
      try {
        const items = await known;
        const held = await findHeldTitles(context.index, sourceIds, items);
        // These entries did not pass through findEntries, so titles for adults have to be taken
        // out here as well.
        tell(items, showAdult ? held : held.filter(isFoundByEverybody));
      } catch (error) {
        if (own.entries.length === 0) throw error;
        tell([]);
      } finally {
        // Otherwise the timer could fire after the full result and replace it with the own titles
        // alone.
        cancel();
      }
    },
    { auto: true },
  ),
);

interface FoundEntries {
  readonly entries: readonly SearchIndexEntry[];
  readonly areGuesses: boolean;
  /** What their names depend on. */
  readonly habitOf: HabitOf;
}

const NOTHING: FoundEntries = { entries: [], areGuesses: false, habitOf: () => 'none' };

/** What the sources have under these words, else under some of them. */
async function findEntries(
  index: SearchIndexRepository,
  sourceIds: readonly string[],
  typed: string,
  showAdult: boolean,
): Promise<FoundEntries> {
  const find = async (kind: 'movie' | 'series', terms: readonly string[]) => {
    const found = await index.searchTitles(kind, terms, sourceIds, { limit: MAX_ROWS });
    if (showAdult) return found;
    const shown = found.filter(isFoundByEverybody);
    // Fewer rows than the limit mean that the index has no more. If 128 came and 28 were hidden,
    // up to 1024 are read, filtered and cut to 128, so hidden titles don't use up the places.
    if (found.length < MAX_ROWS || shown.length === found.length) return shown;
    const more = { limit: MAX_ROWS_BEHIND_HIDDEN };
    const behind = await index.searchTitles(kind, terms, sourceIds, more);
    return behind.filter(isFoundByEverybody).slice(0, MAX_ROWS);
  };
  const text = normalizeTitle(typed);
  if (text === '') return NOTHING;
  // "spider-man" becomes "spiderman" here. A sign before a space stays for normalizeTitle:
  // "s.w.a.t. uk" turns into "swat. uk" first.
  const joined = normalizeTitle(typed.replace(SIGN_BETWEEN_LETTERS, ''));
  const otherWords = [text, buildSearchText(typed, text)].map(fallbackSearchWords);
  // Attempt 0 takes the whole text, with and without its signs, and the later ones take parts of
  // it. The first attempt that finds something ends the loop, so guesses never mix with full
  // matches.
  for (const [attempt, terms] of [[...new Set([text, joined])], ...otherWords].entries()) {
    const found = await Promise.all(
      (['movie', 'series'] as const).map((kind) => find(kind, terms)),
    );
    const entries = found.flat();
    if (entries.length === 0) continue;
    const habitOf = await findShownHabits(index, entries);
    return { entries, areGuesses: attempt > 0, habitOf };
  }
  return NOTHING;
}

/** "the dark knight" is also looked for without its first and its last word, and by each long one. */
export function fallbackSearchWords(text: string): string[] {
  const words = text.split(' ').filter(Boolean);
  // A single word has no part that could be left out.
  if (words.length < 2) return [];
  const long = words.filter((word) => word.length >= SHORTEST_WORD && !isReleaseToken(word));
  // "the dark knight" gives "the dark", "dark knight", "dark" and "knight"; "the" is shorter than
  // SHORTEST_WORD. With two words the shortened texts are the words themselves, and the set keeps
  // each once.
  const terms = new Set([words.slice(0, -1).join(' '), words.slice(1).join(' '), ...long]);
  terms.delete(text);
  // "france 3" is no film that ends in 3.
  return [...terms].filter(({ length }) => length > 1);
}
