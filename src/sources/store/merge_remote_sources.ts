import { parseIsoTime } from '../../platform/time/iso_time.ts';
import { SourceRecord } from '../records/source_record.ts';
import { isReachedAlike } from './is_reached_alike.ts';
import { type SourceChange, sourceChangesOf } from './source_change.ts';

type Records = readonly SourceRecord[];

interface Asking {
  readonly askedAt: Date;
  /** Somebody just signed in: what was added before may be in the account already. */
  readonly isNewSignIn: boolean;
}

/**
 * The stored list as the account's list has it now. What this device still has to tell stays, and so
 * does what it told after the list was asked for.
 */
export function mergeRemoteSources(
  stored: Records,
  remote: Records,
  { askedAt, isNewSignIn }: Asking,
) {
  const own = new Map(stored.map((record) => [record.id, record]));
  const merged = remote.map((record) => mergeRecord(own.get(record.id), record, askedAt));
  const known = new Set(remote.map(({ id }) => id));
  const others = stored.filter(({ id }) => !known.has(id));
  // Whoever deleted the account's own keeps the one that was added again.
  const inUse = merged.filter(({ syncState }) => syncState !== 'pendingDelete');
  const left = others.filter(
    (record) => isNews(record, askedAt) && !(isNewSignIn && isUnsentCopy(record, inUse)),
  );
  const gone = others.filter((record) => !left.includes(record));
  const changes: readonly SourceChange[] = [
    ...merged.flatMap((record) => sourceChangesOf(own.get(record.id), record)),
    ...gone.map(({ id }) => ({ type: 'deleted', sourceId: id }) as const),
  ];
  return { records: [...merged, ...left], changes };
}

function mergeRecord(
  own: SourceRecord | undefined,
  remote: SourceRecord,
  askedAt: Date,
): SourceRecord {
  if (!own) return remote;
  if (own.syncState !== 'synced' || isNews(own, askedAt)) return own;
  return { ...SourceRecord.withRuntimeFacts(remote, own), lastPushedAt: own.lastPushedAt };
}

function isNews({ syncState, lastPushedAt }: SourceRecord, askedAt: Date): boolean {
  if (syncState !== 'synced') return syncState === 'pendingUpsert';
  const pushedAt = parseIsoTime(lastPushedAt ?? '');
  return pushedAt !== undefined && pushedAt >= askedAt;
}

/** Whether one of the others reaches the same in the same way. The ids differ: each addition makes one. */
export function isUnsentCopy(source: SourceRecord, others: Records): boolean {
  return (
    source.syncState === 'pendingUpsert' && others.some((other) => isReachedAlike(source, other))
  );
}
