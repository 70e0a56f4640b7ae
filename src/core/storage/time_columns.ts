import { readText } from '../../platform/database/row_readers.ts';
import type { SqlRow } from '../../platform/host/databases.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';

/** Times are stored as ISO-8601 texts in UTC. What is none of them reads as no time. */
export function readTime(row: SqlRow, column: string): Date | undefined {
  return parseIsoTime(readText(row, column) ?? '');
}

export function timeText(time: Date | undefined): string | null {
  return time?.toISOString() ?? null;
}
