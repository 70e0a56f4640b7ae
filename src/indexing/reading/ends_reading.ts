import { isDiskFull } from '../../core/errors/is_disk_full.ts';

const DATABASE_CODE = /^(?:DATABASE|TRANSACTION)_/;

/** Whether a failure ends a whole reading: what can't be stored of one list can't be of the next. */
export function endsReading(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? String(error.code) : '';
  return isDiskFull(error) || DATABASE_CODE.test(code);
}
