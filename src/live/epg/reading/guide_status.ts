import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import type { EpgGuideTarget } from '../guides/epg_guide_target.ts';
import { withoutPassword } from '../import/without_password.ts';

const HOUR_MS = 60 * 60 * 1000;
const FRESH_MS = 12 * HOUR_MS;
/** A server may still be writing the guide, or have been cut off behind the channels. */
const FRESH_WITHOUT_PROGRAMMES_MS = HOUR_MS;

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
  const isWithoutProgrammes = channelCount > 0 && readNumber(row, 'program_count') === 0;
  const freshMs = isWithoutProgrammes ? FRESH_WITHOUT_PROGRAMMES_MS : FRESH_MS;
  const isFresh = updatedAt !== undefined && now.getTime() - updatedAt.getTime() <= freshMs;
  const isReady = isFromHere && isFresh;
  return { ...known, state: isReady ? 'ready' : 'stale' };
}
