import { limitWait } from '../../../core/environment/limit_wait.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { errorDetailText } from '../../../core/errors/error_text.ts';
import { revalidateSource } from '../../../indexing/editing/update_source.ts';
import { setSourceActive } from '../../../indexing/refresh/change_source.ts';
import { sourceIndexingCoordinatorProvider } from '../../../indexing/source_indexing_coordinator.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import type { SourceAddResultArgs, SourceValidationNote } from '../source_add_result_args.ts';

/** Longer than that nobody watches a loader; the index goes on without them. */
const LONGEST_INDEX_WAIT_MS = 60_000;

/** What came of a new source. */
export type SourceAddResult =
  | {
      readonly outcome: 'success';
      readonly channelCount: number;
      readonly movieCount: number;
      readonly seriesCount: number;
      readonly singleDevice: boolean;
    }
  | { readonly outcome: 'empty' }
  | { readonly outcome: 'error'; readonly indexError: string | undefined }
  /** It is still being read, or gone again. */
  | { readonly outcome: 'timeout' }
  | {
      readonly outcome: 'validationFailed';
      readonly errorCode?: string | undefined;
      readonly errorDetail?: string | undefined;
    };

/** What is known without waiting: that the form already heard of a failed check. */
export function resultAtOnce({ validationNote }: SourceAddResultArgs): SourceAddResult | undefined {
  return validationNote && validationFailed(validationNote);
}

/** Waits for the check of a new source, where that still runs, and for its first index. */
export async function followAddition(
  providers: Reader,
  sourceId: string,
  args: SourceAddResultArgs,
): Promise<SourceAddResult> {
  const known = resultAtOnce(args);
  if (known) return known;
  try {
    const added = await args.pendingSave;
    if (added && !added.validation.ok) {
      const { errorCode: code, message } = added.validation;
      return validationFailed({ code, message });
    }
  } catch (error) {
    return { outcome: 'validationFailed', errorDetail: errorDetailText(error) };
  }
  return waitForIndex(providers, sourceId);
}

/** Checks a source that failed its check once more, and uses it when it works. */
export async function retryValidation(
  providers: Reader,
  sourceId: string,
): Promise<SourceAddResult> {
  try {
    const { health, lastErrorCode, isActive } = await revalidateSource(providers, sourceId);
    if (health !== 'healthy') return { outcome: 'validationFailed', errorCode: lastErrorCode };
    if (!isActive) await setSourceActive(providers, sourceId, true);
  } catch (error) {
    return { outcome: 'validationFailed', errorDetail: errorDetailText(error) };
  }
  return waitForIndex(providers, sourceId);
}

/** When the source was last asked whether it can be used. */
export async function lastCheck(providers: Reader, sourceId: string): Promise<string | undefined> {
  const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
  return source?.lastValidatedAt;
}

/** What came of an edit, which has checked the source itself. */
export async function followCorrection(
  providers: Reader,
  sourceId: string,
): Promise<SourceAddResult> {
  const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
  if (source?.health !== 'unhealthy') return waitForIndex(providers, sourceId);
  return { outcome: 'validationFailed', errorCode: source.lastErrorCode };
}

export async function waitForIndex(providers: Reader, sourceId: string): Promise<SourceAddResult> {
  const index = providers.read(sourceIndexingCoordinatorProvider).syncNow(sourceId);
  // The record tells how it ended.
  const startTimer = providers.read(timerProvider);
  await limitWait(startTimer, LONGEST_INDEX_WAIT_MS, index).catch(() => undefined);
  return resultOf(await providers.read(sourcesRepositoryProvider).findById(sourceId));
}

function resultOf(source: SourceRecord | undefined): SourceAddResult {
  switch (source?.indexState) {
    case 'ready':
      return {
        outcome: 'success',
        channelCount: source.channelCount ?? 0,
        movieCount: source.lastIndexMovieCount ?? 0,
        seriesCount: source.lastIndexSeriesCount ?? 0,
        singleDevice: source.enforceSingleDevicePlayback,
      };
    case 'empty':
      return { outcome: 'empty' };
    case 'stale':
    case 'error':
      return { outcome: 'error', indexError: source.lastIndexError };
    case 'idle':
    case 'syncing':
    case undefined:
      return { outcome: 'timeout' };
  }
}

function validationFailed({ code, message }: SourceValidationNote): SourceAddResult {
  return { outcome: 'validationFailed', errorCode: code, errorDetail: message };
}
