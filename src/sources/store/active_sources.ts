import { asyncProvider } from '../../platform/providers/providers.ts';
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
