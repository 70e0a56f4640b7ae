/*
 * Turns the counts and source ids of a running search into one line of text. A pending source that
 * is not marked unread is named first; failing that, the first unread one is, with a text about
 * indexing and no count.
 */
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';

type SearchProgress = Omit<TitleStreamCandidates, 'candidates' | 'complete'>;

/** Where a title is being looked for, and how many sources have answered. */
export function useSearchProgressText(progress: SearchProgress | undefined): string {
  const { candidates: texts, indexing } = useTexts();
  const { searchedSources = 0, totalSources = 0 } = progress ?? {};
  const { pendingSourceIds = [], unreadSourceIds = [] } = progress ?? {};
  // With pending [a, b] and unread [a], this is b. With pending [a] and unread [a] it is
  // undefined, and the name falls back to that of a.
  const asked = pendingSourceIds.find((id) => !unreadSourceIds.includes(id));
  const waitedFor = asked ?? unreadSourceIds[0];
  const name = useProvider(
    sourcesNotifierProvider,
    ({ value = [] }) => value.find(({ id }) => id === waitedFor)?.name,
  );
  // Without progress the total is 0, so a count like 0/0 is not shown.
  if (totalSources < 1) return texts.lookingForSources;
  const count = `${searchedSources}/${totalSources}`;
  if (!name) return texts.searchingSources(count);
  return asked === undefined ? `${indexing.indexingSource(name)}…` : texts.searchingIn(name, count);
}
