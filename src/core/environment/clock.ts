import { provider } from '../../platform/providers/providers.ts';

/** Tells the current time. */
export type Clock = () => Date;

export const clockProvider = provider<Clock>(() => () => new Date());

/** Whether less than that has passed since. A clock that was set back must not make hours of a pause. */
export function isWithin(delayMs: number, since: Date, now: Date): boolean {
  const passedMs = now.getTime() - since.getTime();
  return passedMs >= 0 && passedMs < delayMs;
}
