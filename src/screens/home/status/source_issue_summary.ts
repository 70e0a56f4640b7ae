import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { sourceStatusLabel } from '../../../sources/problems/source_status_label.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';

/** All that is wrong with the sources, in a few words, and where it can be seen. */
export interface SourceIssueSummary {
  readonly route: string;
  /** Says it all. */
  readonly label: string;
  readonly status: string;
  /** What has the status. */
  readonly detail: string;
}

/** None when nothing is wrong. */
export function summarizeSourceIssues(
  texts: OrvyL10n,
  sources: readonly SourceRecord[],
): SourceIssueSummary | undefined {
  const { sourceStatus } = texts;
  const [source] = sources;
  if (!source) return undefined;
  if (sources.length > 1) {
    return {
      route: '/settings/sources',
      label: sourceStatus.sourcesNeedLook(sources.length),
      status: sourceStatus.needLook,
      detail: sourceStatus.sourceCount(sources.length),
    };
  }
  const status = sourceStatusLabel(texts, source) ?? sourceStatus.unreadable;
  return {
    route: `/settings/sources/${encodeURIComponent(source.id)}`,
    // Marks around the name, or the whole line would run as an Arabic one does.
    label: `\u2068${source.name}\u2069 · ${status}`,
    status,
    detail: source.name,
  };
}
