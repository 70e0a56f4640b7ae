import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { shortErrorText } from '../../sources/errors/short_error_text.ts';
import type { IndexedList } from '../../sources/records/indexed_list.ts';
import { isUnknownList } from '../../sources/xtream/client/response_errors.ts';
import { endsReading } from './ends_reading.ts';
import type { IndexTotals } from './index_totals.ts';

/** A source that had more has a list without anything. */
const EMPTIED = new Set(['NO_CHANNELS', 'NO_TITLES']);

export interface SourceList {
  /** For the log. */
  readonly name: string;
  readonly count: IndexedList;
  /** Puts what the source has of it in the place of what is stored: nothing, if it has no such list. */
  readonly replace: (isKnown: boolean) => Promise<void>;
}

export interface ListedSource {
  readonly totals: IndexTotals;
  /** It hasn't answered anything yet, if only that it refuses. */
  readonly isSilent: () => boolean;
  /** Whether anything of it is stored, from whenever. */
  readonly isStored: () => Promise<boolean>;
  /** What its account itself says against being used. */
  readonly accountRefusal: () => Promise<Error | undefined>;
}

/** Of these the old rows stay, while the rest is new. */
export interface UnreadLists {
  readonly unread: readonly IndexedList[];
  /** Why they failed, if any did. */
  readonly partialErrorCode?: string;
}

/**
 * Reads one list after the other. One that fails costs only itself; if none can be read, the reading fails, and
 * soon where nobody answers to two of them: other sources wait for their turn.
 */
export async function replaceLists(
  sourceId: string,
  lists: readonly SourceList[],
  { totals, isSilent, isStored, accountRefusal }: ListedSource,
): Promise<UnreadLists> {
  const failures = new Map<SourceList, unknown>();
  const replace = async (list: SourceList, isKnown: boolean): Promise<void> => {
    const before = totals.counts;
    try {
      await list.replace(isKnown);
      failures.delete(list);
    } catch (error) {
      const isDead = failures.size > 0 && isTimeout(error) && isSilent();
      if (endsReading(error) || isDead) throw error;
      totals.counts = before;
      failures.set(list, error);
    }
  };
  for (const list of lists) await replace(list, true);
  const isAnyRead = failures.size < lists.length;
  // Only where others can be read does that mean that there is nothing.
  for (const [list, error] of isAnyRead ? failures : []) {
    if (saysNothing(error)) await replace(list, false);
  }
  const errors = [...failures.values()];
  const isEmpty = !totals.hasAny && errors.every(saysNothing);
  const reason = (isEmpty ? await accountRefusal() : undefined) ?? mostTelling(errors);
  if (reason === undefined) return { unread: [] };
  const isAnythingHere = totals.hasAny || (await isStored());
  if (!isAnyRead || !isAnythingHere) throw reason;
  for (const [{ name }, error] of failures) {
    console.log(`[Orvy] ${name} index failed for ${sourceId} in isolate: ${shortErrorText(error)}`);
  }
  return {
    unread: [...failures.keys()].map(({ count }) => count),
    partialErrorCode: classifySourceError(reason),
  };
}

function saysNothing(error: unknown): boolean {
  return isUnknownList(error) || EMPTIED.has(classifySourceError(error));
}

/** Who refuses one more connection must not be asked again as soon as others. */
function mostTelling(errors: readonly unknown[]): unknown {
  return (
    errors.find((error) => classifySourceError(error) === 'CONNECTION_LIMIT') ??
    errors.find((error) => !isUnknownList(error)) ??
    errors[0]
  );
}
