import { causeOfFetch } from '../reporting/network_failure.ts';

/** Whether somebody's patience ended, ours or the platform's. */
export function isTimeout(error: unknown): boolean {
  const failure = causeOfFetch(error);
  return failure instanceof Error && /Timeout(?:Error|Exception)$/.test(failure.name);
}
