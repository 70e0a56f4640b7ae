import { parseIsoTime } from '../../platform/time/iso_time.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';

/** What the last reading of a panel or playlist has told. */
export interface ReadSource {
  /** In milliseconds. */
  readonly readAt?: number;
  readonly hasExpired: boolean;
}

/** By their ids. There are none where nothing but a single source could play. */
export function readSourcesAmong(
  sources: readonly SourceRecord[],
): ReadonlyMap<string, ReadSource> {
  const active = sources.filter(({ isActive }) => isActive);
  if (active.length < 2) return new Map();
  return new Map(
    active
      .filter(({ type }) => isIndexedKind(type))
      .map(({ id, lastIndexedAt = '', lastIndexError }) => [
        id,
        {
          readAt: parseIsoTime(lastIndexedAt)?.getTime(),
          hasExpired: lastIndexError === 'ACCOUNT_EXPIRED',
        },
      ]),
  );
}
