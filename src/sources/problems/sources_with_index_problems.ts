import { provider } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { activeSourcesProvider } from '../store/active_sources.ts';

/** Nothing was found in the source, or it couldn't be read. */
export function hasIndexProblem({ indexState }: SourceRecord): boolean {
  return indexState === 'empty' || indexState === 'error';
}

/** Empty while the sources are being loaded. */
export const sourcesWithIndexProblemsProvider = provider<readonly SourceRecord[]>((ref) =>
  (ref.watch(activeSourcesProvider).value ?? []).filter(hasIndexProblem),
);
