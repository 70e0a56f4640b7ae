import { isHostFailure } from '../../platform/host/errors.ts';

/** Whether something failed for want of room, also where another error stands for that. */
export function isDiskFull(error: unknown): boolean {
  if (isHostFailure(error, 'DISK_FULL')) return true;
  return error instanceof Error && error.cause !== undefined && isDiskFull(error.cause);
}
