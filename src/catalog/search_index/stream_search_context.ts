import { clockProvider } from '../../core/environment/clock.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { provider } from '../../platform/providers/providers.ts';
import { RecentAnswers } from '../../sources/adapters/recent_answers.ts';
import type { AdapterHost, SourceAdapter } from '../../sources/adapters/source_adapter.ts';
import {
  adapterHostProvider,
  sourceAdaptersProvider,
} from '../../sources/adapters/source_adapters.ts';
import { showSourceErrorNotification } from '../../sources/errors/show_source_error_notification.ts';
import { sourceErrorCodeFor } from '../../sources/errors/source_error_code_for.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import {
  isSpokenProvider,
  searchIndexRepositoryProvider,
  type SpokenPart,
} from './search_index_providers.ts';
import type { SearchIndexRepository } from './search_index_repository.ts';

/** What every search for streams works with. */
export interface StreamSearchContext {
  readonly index: SearchIndexRepository;
  readonly host: AdapterHost;
  /** None for a source of a kind that this version doesn't know. */
  readonly adapterFor: (source: Pick<ReachableSource, 'type'>) => SourceAdapter | undefined;
  /** Whether a source has any films, or series, in a language. */
  readonly speaks: (part: SpokenPart) => Promise<boolean>;
  /** What panels told of their series lately. */
  readonly episodeReadings: RecentAnswers;
  /** The ids of panels that told nothing in time when people waited for their episodes. */
  readonly silentPanels: Set<string>;
  /** Tells people that a source can't be used now. */
  readonly reportSourceFailure: (source: ReachableSource, error: unknown) => void;
}

export const streamSearchContextProvider = provider<StreamSearchContext>((ref) => {
  const adapters = ref.watch(sourceAdaptersProvider);
  return {
    index: ref.watch(searchIndexRepositoryProvider),
    host: ref.watch(adapterHostProvider),
    adapterFor: ({ type }) => adapters.get(type),
    speaks: (part) => ref.read(isSpokenProvider(part).future).catch(() => false),
    episodeReadings: new RecentAnswers(ref.watch(clockProvider)),
    silentPanels: new Set(),
    reportSourceFailure: ({ id, name, type }, error) =>
      showSourceErrorNotification(ref.read(appNotificationsProvider.notifier), {
        code: sourceErrorCodeFor(error, type),
        sourceId: id,
        sourceName: name,
      }),
  };
});
