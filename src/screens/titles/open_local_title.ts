import { buildIndexCandidate } from '../../catalog/candidates/index_candidate.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { ownEntryId } from '../../catalog/own_titles/own_entries.ts';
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
import { keptSeries } from './kept_series.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';
import { homeResolvingItemProvider } from './resolving_title.ts';

interface Origin {
  /** When it is known already. */
  readonly entry?: SearchIndexEntry;
  /** Where the press came from, for the statistics. */
  readonly origin: string;
}

/** Of a film that only a source has there is nothing to tell: it plays. A series opens its page. */
export function openLocalTitle(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
  { entry, origin }: Origin = { origin: 'home_local' },
): Promise<void> {
  return providers.read(homeResolvingItemProvider.notifier).resolve(page, title.key, async () => {
    const found = entry ?? (await findEntry(providers, title));
    const film = found?.mediaKind === 'movie' ? found : undefined;
    // What can't be played can still be looked at.
    const candidate = film && (await candidateOf(providers, title, film).catch(() => undefined));
    if (!candidate) {
      const shown = found ? await keptSeries(providers, title, found).catch(() => title) : title;
      return () => openRemoteTitleDetails(page, shown);
    }
    return (launchPage) => {
      providers.read(streamCandidatesProvider.notifier).clear();
      return providers.read(playbackLauncherProvider.notifier).launchMoviePlayback(launchPage, {
        candidate,
        contentId: title.key,
        provider: 'local',
        mediaInfo: snapshotOfItem(title),
        extra: origin,
      });
    };
  });
}

/** A playlist's film has its address in its id: nobody but the index knows it. */
async function findEntry(
  providers: Reader,
  { key }: TmdbListItem,
): Promise<SearchIndexEntry | undefined> {
  const entryId = ownEntryId(key);
  return entryId === undefined ? undefined : providers.read(searchIndexLookupProvider)(entryId);
}

async function candidateOf(
  providers: Reader,
  { title }: TmdbListItem,
  entry: SearchIndexEntry,
): Promise<StreamCandidate | undefined> {
  const [options, source] = await Promise.all([
    providers.read(sourceRequestOptionsProvider.future),
    providers.read(sourcesRepositoryProvider).findById(entry.sourceId),
  ]);
  const context = {
    index: providers.read(searchIndexRepositoryProvider),
    source: source ?? { id: entry.sourceId, name: entry.sourceId },
    options,
  };
  const match = { entry, matchKind: 'titleFallback', confidence: 1 } as const;
  const candidate = await buildIndexCandidate(context, match);
  return candidate && { ...candidate, title };
}
