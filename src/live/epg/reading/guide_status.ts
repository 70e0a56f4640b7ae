import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import type { EpgGuideTarget } from '../guides/epg_guide_target.ts';
import { withoutPassword } from '../import/without_password.ts';

const HOUR_MS = 60 * 60 * 1000;
const FRESH_MS = 12 * HOUR_MS;
/** At first a server may still be writing the programmes, or have been cut off behind the channels. */
const EMPTY_FRESH_MS = HOUR_MS;

export const EpgSyncState = enumeration('EpgSyncState', [
  'idle',
  'syncing',
  'ready',
  'stale',
  'error',
]);
export type EpgSyncState = ValueOf<typeof EpgSyncState>;

export interface GuideStatus {
  readonly guideId: string;
  /** Stale: not there yet, from long ago, or from another address. */
  readonly state: EpgSyncState;
  /** The time that the stored data are from. */
  readonly updatedAt?: Date;
  /** The last download, whatever came of it. */
  readonly triedAt?: Date;
  readonly channelCount: number;
}

/** From what is kept of the last download and the last try; no row means that there was none. */
export function guideStatusFromRow(
  { id: guideId, url }: Pick<EpgGuideTarget, 'id' | 'url'>,
  row: SqlRow | undefined,
  now: Date,
): GuideStatus {
  if (!row) return { guideId, state: 'stale', channelCount: 0 };
  const updatedAt = parseIsoTime(readText(row, 'updated_at_utc') ?? '');
  const triedAt = parseIsoTime(readText(row, 'last_attempt_at_utc') ?? '');
  const channelCount = updatedAt ? (readNumber(row, 'channel_count') ?? 0) : 0;
  const known = { guideId, updatedAt, triedAt, channelCount };
  if (readText(row, 'last_error') !== undefined) {
    return { ...known, state: 'error' };
  }
  const address = withoutPassword(String(url));
  const isFromHere = (readText(row, 'fetched_url') ?? address) === address;
  // Earlier versions counted neither.
  const isEmpty = channelCount > 0 && readNumber(row, 'program_count') === 0;
  // One without programmes keeps the time when it first came so.
  const readAt = (isEmpty && triedAt) || updatedAt;
  const isNewlyEmpty = isEmpty && isWithin(EMPTY_FRESH_MS, updatedAt, readAt);
  const isFresh = isWithin(isNewlyEmpty ? EMPTY_FRESH_MS : FRESH_MS, readAt, now);
  return { ...known, updatedAt: readAt, state: isFromHere && isFresh ? 'ready' : 'stale' };
}

/** A clock that was ahead once leaves times that are still to come. */
function isWithin(limitMs: number, from?: Date, to?: Date): boolean {
  return (
    from !== undefined && to !== undefined && Math.abs(to.getTime() - from.getTime()) <= limitMs
  );
}
