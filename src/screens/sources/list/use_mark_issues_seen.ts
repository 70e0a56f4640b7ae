import { useEffect } from 'react';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { sourceIssueSeenProvider } from '../../../sources/problems/source_issue_seen.ts';
import { sourcesWithIndexProblemsProvider } from '../../../sources/problems/sources_with_index_problems.ts';

/** For a page that shows how all sources are doing: nobody needs to hear of their problems again. */
export function useMarkIssuesSeen(): void {
  const providers = useProviders();
  const sources = useProvider(sourcesWithIndexProblemsProvider);
  useEffect(() => {
    void providers.read(sourceIssueSeenProvider.notifier).markSeen(sources);
  }, [providers, sources]);
}
