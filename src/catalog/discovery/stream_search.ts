import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { connectivityProvider } from '../../core/environment/connectivity.ts';
import { repeatEvery } from '../../core/environment/repeat_every.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import type { Ref } from '../../platform/providers/providers.ts';
import type { SourceRequestOptions } from '../../sources/adapters/source_request_options.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import {
  type ReachableSource,
  reachableSourcesProvider,
  unreadSourceIdsProvider,
} from '../../sources/store/active_sources.ts';
import { StremioSourceAdapter } from '../../sources/stremio/stremio_source_adapter.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { wantedLanguage } from '../ranking/compare_candidates.ts';
import { failedStreamsProvider } from '../ranking/failed_streams.ts';
import { candidateRankingProvider } from '../ranking/rank_stream_candidates.ts';
import {
  type StreamSearchContext,
  streamSearchContextProvider,
} from '../search_index/stream_search_context.ts';
import { type TmdbPatience, tmdbPatienceProvider } from '../tmdb/tmdb_patience.ts';
import { SearchProgress } from './search_progress.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

const ASK_AGAIN_MS = 15_000;

/** One run of looking for a title in all active sources. */
export interface StreamSearch extends StreamSearchContext {
  readonly options: SourceRequestOptions;
  /** Those whose titles are in the search index. */
  readonly indexed: readonly ReachableSource[];
  /** Those that are asked for each title. */
  readonly addons: readonly ReachableSource[];
  readonly progress: SearchProgress;
  /** What the viewer would rather hear. */
  readonly language?: string;
  /** Panels and series of theirs that gave no answer. */
  readonly unanswered: Set<string>;
  readonly now: Clock;
  readonly startTimer: StartTimer;
  readonly tmdbPatience: TmdbPatience;
  /** False once a newer run began or nobody wants the title any more. */
  readonly isWanted: () => boolean;
  readonly beginAnew: () => void;
  /**
   * For what is out of reach: a page that was opened without a network fills by itself once there is one. Nobody asks
   * behind a page that has its title.
   */
  readonly keepAsking: (ask: () => void) => void;
}

/** Begins anew whenever the sources, their titles or the user's wishes change. */
export async function beginStreamSearch(
  ref: Ref,
  publish: (found: TitleStreamCandidates) => void,
  lastFound?: readonly StreamCandidate[],
): Promise<StreamSearch> {
  ref.watch(settledCatalogRevisionProvider);
  const sources = await ref.watch(reachableSourcesProvider.future);
  const unread = await ref.watch(unreadSourceIdsProvider.future);
  const options = await ref.watch(sourceRequestOptionsProvider.future);
  // The ranking depends on them: that they become known is no change.
  await Promise.allSettled([
    ref.read(surfaceDetectionProvider.future),
    ref.read(connectivityProvider.future),
    ref.read(failedStreamsProvider.future),
  ]);
  // What fails later on changes the order of what is found, not what there is to find.
  ref.watch(candidateRankingProvider, (wishes) => ({ ...wishes, failures: undefined }));
  const ranking = ref.read(candidateRankingProvider);
  const context = ref.watch(streamSearchContextProvider);
  const indexed = sources.filter(({ type }) => isIndexedKind(type));
  const addons = sources.filter(
    (source) => context.adapterFor(source) instanceof StremioSourceAdapter,
  );
  const unreadIds = indexed.map(({ id }) => id).filter((id) => unread.includes(id));
  const progress = new SearchProgress(
    [...indexed, ...addons],
    unreadIds,
    ranking.failures,
    publish,
    lastFound,
  );
  const startTimer = ref.read(timerProvider);
  return {
    ...context,
    options,
    indexed,
    addons,
    progress,
    language: wantedLanguage(ranking),
    unanswered: new Set(),
    now: ref.read(clockProvider),
    startTimer,
    tmdbPatience: ref.read(tmdbPatienceProvider),
    isWanted: () => ref.isCurrent,
    beginAnew: () => ref.invalidateSelf(),
    keepAsking(ask) {
      const askForTitle = () => progress.isSure || progress.hasAnswers || ask();
      ref.onDispose(repeatEvery(startTimer, ASK_AGAIN_MS, askForTitle));
    },
  };
}
