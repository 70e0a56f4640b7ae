/*
 * Opens a title that comes from one of the user's own sources. While the shared notifier marks it
 * as resolving, its index entry is looked up, then the id its records are kept under, and for a
 * film something to play. The result is a function that starts the player or opens the page, and
 * the notifier calls it only if the press still counts. Failures in finding the kept id or the
 * candidate lead to a fallback instead of an error.
 */
import { buildIndexCandidate } from '../../catalog/candidates/index_candidate.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { findOwnEntry } from '../../catalog/own_titles/own_entries.ts';
import { ownEntryId } from '../../catalog/own_titles/own_title_id.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import {
  searchIndexLookupProvider,
  searchIndexRepositoryProvider,
} from '../../catalog/search_index/search_index_providers.ts';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { playbackLauncherProvider } from '../../player/launch/playback_launcher.tsx';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';
import { homeResolvingItemProvider } from './resolving_title.ts';
import { underKeptId } from './under_kept_id.ts';

/**
 * Without any of these the entry is looked up, the press counts as 'home_local' and a film plays.
 */
interface Opening {
  /** When it is known already. */
  readonly entry?: SearchIndexEntry;
  /** Where the press came from, for the statistics. */
  readonly origin?: string;
  /** Also that of a film. */
  readonly opensPage?: boolean;
}

/** Of a film that only a source has there is nothing to tell: it plays. A series opens its page. */
export function openLocalTitle(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
  { entry, origin = 'home_local', opensPage }: Opening = {},
): Promise<void> {
  return providers.read(homeResolvingItemProvider.notifier).resolve(page, title.key, async () => {
    const entryId = ownEntryId(title.key) ?? '';
    const present = entry ?? (await providers.read(searchIndexLookupProvider)(entryId));
    // Without a kept id the title goes on under its own key, so a failure here doesn't stop it
    // from opening.
    const kept = await underKeptId(providers, title, present).catch(() => title);
    const plays = title.mediaType === 'movie' && !opensPage;
    // What can't be played can still be looked at.
    const candidate = plays
      ? await findCandidate(providers, title, present).catch(() => undefined)
      : undefined;
    // This takes in a series, a film whose page was asked for, and a film without an entry or
    // candidate.
    if (!candidate) return () => openRemoteTitleDetails(page, kept);
    return (launchPage) => {
      // Cleared only once playback is about to start, so a press that was given up or that leads
      // to a page leaves the candidates alone.
      providers.read(streamCandidatesProvider.notifier).clear();
      // The content id is the kept one, so that progress joins what was saved before, while the
      // snapshot is made from the title as it was pressed.
      return providers.read(playbackLauncherProvider.notifier).launchMoviePlayback(launchPage, {
        candidate,
        contentId: kept.key,
        provider: 'local',
        mediaInfo: snapshotOfItem(title),
        extra: origin,
      });
    };
  });
}

/**
 * Gives undefined when there is no entry or no candidate can be built from it; the caller then
 * opens the page.
 */
async function findCandidate(
  providers: Reader,
  { key, title }: TmdbListItem,
  present: SearchIndexEntry | undefined,
): Promise<StreamCandidate | undefined> {
  const entry = present ?? (await findOwnEntry(providers, key));
  if (!entry) return undefined;
  const [options, source] = await Promise.all([
    providers.read(sourceRequestOptionsProvider.future),
    providers.read(sourcesRepositoryProvider).findById(entry.sourceId),
  ]);
  // An entry whose source isn't found still gets a context, with the source's id serving as its
  // name.
  const context = {
    index: providers.read(searchIndexRepositoryProvider),
    source: source ?? { id: entry.sourceId, name: entry.sourceId },
    options,
  };
  const match = { entry, matchKind: 'titleFallback', confidence: 1 } as const;
  const candidate = await buildIndexCandidate(context, match);
  // The name on the pressed card replaces the one the candidate was built with.
  return candidate && { ...candidate, title };
}
