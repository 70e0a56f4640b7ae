import { sourceErrorMessageOrDefault } from '../../core/errors/source_error_message.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { sourceStatusLabel } from '../../sources/problems/source_status_label.ts';
import {
  type IndexingProgress,
  indexingProgressProvider,
} from '../../sources/progress/indexing_progress.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import {
  type SourceIndexWait,
  sourceIndexWaitProvider,
} from '../../sources/progress/source_index_waits.ts';
import { sourceEndpointLabel } from '../../sources/records/source_endpoint_label.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';

/** What goes on with a source besides what its record tells. */
export interface SourceWork {
  readonly wait: SourceIndexWait | undefined;
  readonly progress: IndexingProgress | undefined;
  /** Its reading is queued or running. */
  readonly isPending: boolean;
}

export function useSourceWork(sourceId: string): SourceWork {
  return {
    wait: useProvider(sourceIndexWaitProvider, (waits) => waits.get(sourceId)),
    progress: useProvider(indexingProgressProvider, (progress) => progress.get(sourceId)),
    isPending: useProvider(pendingSyncsProvider, (pending) => pending.has(sourceId)),
  };
}

/** The line below a source's name: where it is, and how it is doing. */
export function useSourceStatusLine(source: SourceRecord): string {
  const texts = useTexts();
  const state = sourceStateText(texts, source, useSourceWork(source.id));
  return [sourceEndpointLabel(source), state ?? texts.sourcePages.ready].join(' · ');
}

/**
 * None for a source that is ready and at rest. Health and index state decide: a healthy source may still
 * carry the code of an old error.
 */
export function sourceStateText(
  texts: OrvyL10n,
  source: SourceRecord,
  work: SourceWork,
): string | undefined {
  const { sourcePages: words } = texts;
  const isUnhealthy = source.health === 'unhealthy';
  if (!source.isActive) {
    return isUnhealthy ? sourceErrorMessageOrDefault(texts, source.lastErrorCode) : words.off;
  }
  if (work.wait) return waitText(texts, work.wait);
  if (work.progress) {
    const { channels, titles } = work.progress;
    return texts.indexing.indexingProgressText(channels, titles);
  }
  if (work.isPending) return words.beingRead;
  const problem = sourceStatusLabel(texts, source);
  if (problem !== undefined) return problem;
  if (source.indexState === 'error' || isUnhealthy) {
    return sourceErrorMessageOrDefault(texts, source.lastErrorCode);
  }
  const isReady = source.indexState === 'ready' || !isIndexedKind(source.type);
  return isReady ? undefined : words.notReadYet;
}

/** Why a source isn't read yet. */
export function waitText({ sourcePages, localeName }: OrvyL10n, wait: SourceIndexWait): string {
  if (wait.reason === 'playback') return sourcePages.waitsForPlayback;
  if (!wait.retryAt) return sourcePages.waitsForProvider;
  return sourcePages.waitsUntil(
    wait.retryAt.toLocaleTimeString(localeName, { timeStyle: 'short' }),
  );
}
