import { provider } from '../../platform/providers/providers.ts';
import { sourceIndexWaitProvider } from '../progress/source_index_waits.ts';
import { SourceRecord } from '../records/source_record.ts';
import { sourceIssueSeenProvider } from './source_issue_seen.ts';
import { sourcesWithIndexProblemsProvider } from './sources_with_index_problems.ts';

/** The sources with a problem that people don't know of. One that waits for its next try has none yet. */
export const unseenSourceIssuesProvider = provider<readonly SourceRecord[]>((ref) => {
  const seen = ref.watch(sourceIssueSeenProvider).value;
  const waits = ref.watch(sourceIndexWaitProvider);
  const sources = ref.watch(sourcesWithIndexProblemsProvider);
  if (!seen) return [];
  return sources.filter(
    (source) =>
      !waits.has(source.id) && seen.get(source.id) !== SourceRecord.indexFailureKey(source),
  );
});
