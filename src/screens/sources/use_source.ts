import { useProvider } from '../../platform/providers/react.tsx';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';

/** One source as it is now; none once it was deleted. */
export function useSource(id: string): {
  readonly source: SourceRecord | undefined;
  readonly isLoaded: boolean;
} {
  const { value: sources } = useProvider(sourcesNotifierProvider);
  return { source: sources?.find((each) => each.id === id), isLoaded: sources !== undefined };
}
