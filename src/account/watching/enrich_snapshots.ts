/*
 * Fills in name, pictures and other looks of stored progress and favourites. Records are first
 * sifted for those that need it and can be looked up here, then a few workers fetch a snapshot for
 * each title, from the film database or from the search index of the user's own sources. Each
 * result is written in an exclusive run on a record read afresh, because playback or sync may have
 * changed it during the lookup. A title that fails is logged and doesn't stop the others.
 */
import { findMovedFilm } from '../../catalog/own_titles/moved_film.ts';
import { findKnownEntry, findNumberedEntries } from '../../catalog/own_titles/own_entries.ts';
import { isOwnTitle, ownEntryId } from '../../catalog/own_titles/own_title_id.ts';
import { LocalCatalogGroup } from '../../catalog/search/local_catalog_group.ts';
import { findShownHabits } from '../../catalog/search/shown_name.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import type { SearchIndexRepository } from '../../catalog/search_index/search_index_repository.ts';
import { parseMediaKey } from '../../catalog/tmdb/media_key.ts';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import { TmdbError } from '../../catalog/tmdb/tmdb_client.ts';
import { titleDetailsProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { SyncEntity } from '../../core/outbox/sync_entity.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { reachableSourcesProvider } from '../../sources/store/active_sources.ts';
import { type ContentSnapshot, shownMediaType } from '../../watch_state/content_snapshot.ts';
import type { FavoriteRecord } from '../../watch_state/favorite_record.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { prefersIncomingSnapshot } from '../../watch_state/resolve_progress_conflict.ts';
import {
  hasPlaceholderTitle,
  needsFavoriteEnrichment,
  needsProgressEnrichment,
} from '../../watch_state/snapshot_quality.ts';

/**
 * The most titles looked up at a time. Both exported functions await progress before they begin
 * with favourites, so one call of them doesn't get to eight.
 */
const WORKERS = 4;

/** What other devices added may be poor. Nobody waits for what this finds. */
export async function onRemoteKindsApplied(
  providers: Reader,
  kinds: ReadonlySet<SyncEntity>,
): Promise<void> {
  if (kinds.has('progress')) {
    const inProgress = await providers.read(playbackProgressRepositoryProvider).listInProgress();
    await enrichProgressSnapshots(providers, inProgress);
  }
  if (kinds.has('favorite')) {
    const favorites = await providers.read(favoritesRepositoryProvider).listFavorites();
    await enrichFavoriteSnapshots(providers, favorites);
  }
}

/** Looks up how all titles look, also those that are known already: the app speaks another language now. */
export async function renewSnapshots(providers: Reader): Promise<void> {
  const inProgress = await providers.read(playbackProgressRepositoryProvider).listInProgress();
  await enrichProgressSnapshots(providers, inProgress, () => true);
  const favorites = await providers.read(favoritesRepositoryProvider).listFavorites();
  // This test takes the place of `needsFavoriteEnrichment`, so 'live' has to be ruled out here.
  await enrichFavoriteSnapshots(providers, favorites, ({ provider }) => provider !== 'live');
}

/**
 * The backend knows titles by their ids alone: the film database tells how they look, or the source that
 * alone has them. What was watched when, and what other devices know, stays as it is.
 */
async function enrichProgressSnapshots(
  providers: Reader,
  records: readonly PlaybackProgressRecord[],
  isMeant = needsProgressEnrichment,
): Promise<void> {
  const progress = providers.read(playbackProgressRepositoryProvider);
  // Read once, so that results of a long run still go to the profile it began with.
  const scope = await providers.read(userScopeReaderProvider)();
  if (!scope) return;
  const isPoor = (record: PlaybackProgressRecord) => !record.completed && isMeant(record);
  const poor = records.filter((record) => isPoor(record) && isKnownHere(record.identity));
  // Season and episode aren't part of the key: three episodes of one series make one entry, and so
  // one lookup.
  const titles = new Map(poor.map(({ identity }) => [keyOf(identity), identity]));
  // One episode without a real name is enough to make its whole title nameless, which lets
  // `fetchSnapshot` search further than it would for a named one.
  const nameless = poor.filter(({ snapshot, identity }) => !hasName(snapshot, identity));
  const namelessKeys = new Set(nameless.map(({ identity }) => keyOf(identity)));
  await runWithWorkers(titles.entries(), async ([key, title]) => {
    try {
      const found = await fetchSnapshot(providers, title, !namelessKeys.has(key));
      if (!found) return;
      // Without a title the content id takes its place, so that pictures that were found are still
      // kept. A favourite is skipped in that case.
      const snapshot = { ...found, title: found.title || title.contentId };
      await progress.runExclusive(async () => {
        // Asks for the episodes again, as the list from before the lookup may hold old positions
        // that would overwrite newer ones. Those completed in the meantime drop out.
        const episodes = (await progress.listForTitle(title, scope)).filter(isPoor);
        // In an ordinary run all that is left needs enrichment, so the comparison of snapshots
        // decides. In a renewal a record that was already good is replaced without comparison,
        // since a good snapshot in the former language would otherwise hold its place.
        const better = episodes.filter(
          (stored) =>
            !needsProgressEnrichment(stored) ||
            prefersIncomingSnapshot(stored, { ...stored, snapshot }),
        );
        await progress.store(
          scope,
          better.map((stored) => ({ ...stored, snapshot })),
        );
        await progress.emitChanged();
      });
    } catch (error) {
      console.warn('[Orvy] Enriching progress snapshots failed:', error);
    }
  });
}

async function enrichFavoriteSnapshots(
  providers: Reader,
  records: readonly FavoriteRecord[],
  isMeant = needsFavoriteEnrichment,
): Promise<void> {
  const favorites = providers.read(favoritesRepositoryProvider);
  const scope = await providers.read(userScopeReaderProvider)();
  if (!scope) return;
  const titles = records.filter((one) => isMeant(one) && isKnownHere(one));
  await runWithWorkers(titles.values(), async (title) => {
    try {
      const snapshot = await fetchSnapshot(providers, title, hasName(title.snapshot, title));
      if (!snapshot?.title) return;
      await favorites.runExclusive(async () => {
        const stored = await favorites.findStored(title, scope);
        // The favourite may be gone by now, and storing the one from the list would bring it back.
        if (!stored) return;
        await favorites.store(scope, [{ ...stored, snapshot }]);
        await favorites.emitChanged();
      });
    } catch (error) {
      console.warn('[Orvy] Enriching favorite snapshots failed:', error);
    }
  });
}

/** None when neither the film database nor a source knows the title. */
async function fetchSnapshot(
  providers: Reader,
  title: ProgressLookupKey,
  isNamed: boolean,
): Promise<ContentSnapshot | undefined> {
  // Own titles have no number in the film database, so they never get as far as a request.
  if (isOwnTitle(title.contentId)) return findOwnSnapshot(providers, title, isNamed);
  const details = titleDetailsProvider({ id: databaseIdOf(title), idProvider: title.provider });
  try {
    const found = await providers.read(details.future);
    return {
      title: found.title.trim(),
      provider: title.provider,
      mediaType: shownMediaType(title),
      overview: found.overview,
      poster: found.posterUrl,
      backdrop: found.backdropUrl,
      rating: found.rating,
    };
  } catch (error) {
    if (error instanceof TmdbError && error.code === 'HTTP_404') {
      // What the film database once told is better than what a source does.
      return isNamed ? undefined : findOwnSnapshot(providers, title, isNamed);
    }
    // Only a title that doesn't exist is not asked for again.
    providers.invalidate(details);
    // Lands in the `catch` of the worker, which warns and goes on to its next title.
    throw error;
  }
}

/** None until this device has read the source. */
async function findOwnSnapshot(
  providers: Reader,
  title: ProgressLookupKey,
  isNamed: boolean,
): Promise<ContentSnapshot | undefined> {
  const index = providers.read(searchIndexRepositoryProvider);
  const entries = await findEntries(providers, index, title, isNamed);
  if (entries.length === 0) return undefined;
  const group = new LocalCatalogGroup(entries);
  const picked = group.pickEntry();
  const item = group.toListItem(picked, await findShownHabits(index, [picked]));
  // Provider and media type are those of the title that was asked for, not of the entry that was
  // found, so that the snapshot agrees with its record.
  return { ...snapshotOfItem(item), provider: title.provider, mediaType: shownMediaType(title) };
}

async function findEntries(
  providers: Reader,
  index: SearchIndexRepository,
  title: ProgressLookupKey,
  isNamed: boolean,
): Promise<readonly SearchIndexEntry[]> {
  // An own title leads to one entry at most; one with a number can have several, from all sources
  // that can be reached.
  const entryId = ownEntryId(title.contentId);
  if (entryId !== undefined) {
    const known = await findKnownEntry(index, entryId);
    // With hundreds of favourites it would take a minute to find all that have another address now.
    const entry = known ?? (isNamed ? undefined : await findMovedFilm(index, { entryId }));
    return entry ? [entry] : [];
  }
  const sources = await providers.read(reachableSourcesProvider.future);
  const sourceIds = sources.map(({ id }) => id);
  const kind = shownMediaType(title) === 'tv' ? 'series' : 'movie';
  return findNumberedEntries(index, kind, databaseIdOf(title), sourceIds);
}

function hasName(snapshot: ContentSnapshot, { contentId }: ProgressLookupKey): boolean {
  // The content id goes along because a title may merely repeat it, which is no name.
  return !hasPlaceholderTitle(snapshot, contentId.trim());
}

function keyOf({ provider, mediaType, contentId }: ProgressLookupKey): string {
  return [provider, mediaType, contentId].join('|');
}

/** Those of addons aren't. */
function isKnownHere(title: ProgressLookupKey): boolean {
  // Checked before the lookup, so that ids the film database couldn't read cause no request and no
  // warning.
  return isOwnTitle(title.contentId) || parseMediaKey(databaseIdOf(title)) !== undefined;
}

/** A bare id would be taken for a film's. */
function databaseIdOf(title: ProgressLookupKey): string {
  const { contentId } = title;
  // '42' of an episode shown as 'tv' becomes 'tv:42', while 'tv:42' stays as it is.
  return contentId.includes(':') ? contentId : `${shownMediaType(title)}:${contentId}`;
}

/** Each worker takes the next item when it is done with one. */
async function runWithWorkers<Item>(
  items: Iterator<Item>,
  work: (item: Item) => Promise<void>,
): Promise<void> {
  // All workers draw from the same iterator, so no item is handed out twice. Of ten items the
  // first four go out at once, and whoever is done first takes the fifth. With fewer items than
  // workers the spare ones end immediately.
  const takeTurns = async () => {
    for (let next = items.next(); !next.done; next = items.next()) await work(next.value);
  };
  // If `work` rejected, this would reject while the other workers went on unattended; both callers
  // therefore catch inside their work.
  await Promise.all(Array.from({ length: WORKERS }, takeTurns));
}
