import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import { isUnknownList } from '../../sources/xtream/client/response_errors.ts';
import { endsReading } from './ends_reading.ts';
import type { IndexCounts, IndexTotals } from './index_totals.ts';

/** A source that had more has a list without anything. */
const EMPTIED = new Set(['NO_CHANNELS', 'NO_TITLES']);

export type ListCount = Exclude<keyof IndexCounts, 'titles'>;

export interface SourceList {
  /** For the log. */
  readonly name: string;
  readonly count: ListCount;
  /** Puts what the source has of it in the place of what is stored: nothing, if it has no such list. */
  readonly replace: (isKnown: boolean) => Promise<void>;
}

/** Of these the old rows stay, while the rest is new. */
export interface UnreadLists {
  readonly unread: readonly ListCount[];
  /** Why the first of them failed. */
  readonly partialErrorCode?: string;
}

/**
 * Reads one list after the other. One that fails costs only itself; if none can be read, the reading fails, and
 * at once where nobody answers: other sources wait for their turn.
 */
export async function replaceLists(
  sourceId: string,
  lists: readonly SourceList[],
  { totals, isSilent }: { readonly totals: IndexTotals; readonly isSilent: () => boolean },
): Promise<UnreadLists> {
  const failures = new Map<SourceList, unknown>();
  const replace = async (list: SourceList, isKnown: boolean): Promise<void> => {
    const before = totals.counts;
    try {
      await list.replace(isKnown);
      failures.delete(list);
    } catch (error) {
      if (endsReading(error) || (isTimeout(error) && isSilent())) throw error;
      totals.counts = before;
      failures.set(list, error);
    }
  };
  for (const list of lists) await replace(list, true);
  if (failures.size === lists.length) {
    const errors = [...failures.values()];
    throw errors.find((error) => !isUnknownList(error)) ?? errors[0];
  }
  // Only where others can be read does that mean that there is nothing.
  for (const [list, error] of failures) {
    if (isUnknownList(error) || EMPTIED.has(classifySourceError(error))) await replace(list, false);
  }
  for (const [{ name }, error] of failures) {
    console.log(`[Orvy] ${name} index failed for ${sourceId} in isolate: ${shortErrorText(error)}`);
  }
  const [first] = failures.values();
  return {
    unread: [...failures.keys()].map(({ count }) => count),
    partialErrorCode: first === undefined ? undefined : classifySourceError(first),
  };
}
