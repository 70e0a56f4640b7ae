import { sourceErrorMessage } from '../../core/errors/source_error_message.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { SourceRecord } from '../records/source_record.ts';

/** What is wrong with a source; none when it is well, or when nobody knows. */
export function sourceStatusLabel(texts: OrvyL10n, source: SourceRecord): string | undefined {
  switch (source.indexState) {
    case 'empty':
      return texts.sourceStatus.nothingToPlay;
    case 'error':
      return sourceErrorMessage(texts, (source.lastIndexError ?? source.lastErrorCode)?.trim());
    case 'stale':
      return texts.sourceStatus.outOfDate;
    case 'idle':
    case 'syncing':
    case 'ready':
      return undefined;
  }
}
