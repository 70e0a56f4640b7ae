import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';

type SearchProgress = Pick<
  TitleStreamCandidates,
  'searchedSources' | 'totalSources' | 'pendingSourceIds'
>;

/** Where a title is being looked for, and how many sources have answered. */
export function useSearchProgressText(progress: SearchProgress | undefined): string {
  const { candidates: texts } = useTexts();
  const { searchedSources = 0, totalSources = 0, pendingSourceIds = [] } = progress ?? {};
  const name = useProvider(
    sourcesNotifierProvider,
    ({ value = [] }) => value.find(({ id }) => id === pendingSourceIds[0])?.name,
  );
  if (totalSources < 1) return texts.lookingForSources;
  const count = `${searchedSources}/${totalSources}`;
  return name ? texts.searchingIn(name, count) : texts.searchingSources(count);
}
