import { provider } from '../../platform/providers/providers.ts';

/** Tells the current time. */
export type Clock = () => Date;

export const clockProvider = provider<Clock>(() => () => new Date());

type Moment = Date | number;

/** Whether less than that has passed since. A clock that was set back must not make hours of a pause. */
export function isWithin(delayMs: number, since: Moment, now: Moment): boolean {
  const passedMs = Number(now) - Number(since);
  return passedMs >= 0 && passedMs < delayMs;
}
