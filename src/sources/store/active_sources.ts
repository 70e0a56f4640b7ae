import { asyncProvider, watchPart } from '../../platform/providers/providers.ts';
import { isIndexedKind } from '../records/source_kind.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { demoSourceProvider } from './demo_source.ts';
import { sourcesNotifierProvider } from './sources_notifier.ts';

/** The sources that the app reads and plays, in the user's order. */
export const activeSourcesProvider = asyncProvider<readonly SourceRecord[]>(async (ref) => {
  const demo = ref.watch(demoSourceProvider);
  if (demo) return [demo];
  const sources = await ref.watch(sourcesNotifierProvider.future);
  return sources.filter(({ isActive }) => isActive);
});

/** What it takes to ask a source. */
export type ReachableSource = Pick<SourceRecord, 'id' | 'name' | 'type' | 'configValues'>;

/**
 * The same sources for those who ask them for something: their records change all the time while they are
 * indexed, and this only when the user changes something.
 */
export const reachableSourcesProvider = asyncProvider<readonly ReachableSource[]>((ref) =>
  watchPart(ref, activeSourcesProvider, (sources) =>
    sources.map(({ id, name, type, configValues }) => ({ id, name, type, configValues })),
  ),
);

/** The ids of those that are being read for the first time, or wait for it: nobody knows what they have. */
export const unreadSourceIdsProvider = asyncProvider<readonly string[]>((ref) =>
  watchPart(ref, activeSourcesProvider, (sources) => sources.filter(isUnread).map(({ id }) => id)),
);

function isUnread({ type, lastIndexedAt, indexState }: SourceRecord): boolean {
  const isToBeRead = indexState === 'idle' || indexState === 'syncing';
  return isIndexedKind(type) && lastIndexedAt === undefined && isToBeRead;
}
