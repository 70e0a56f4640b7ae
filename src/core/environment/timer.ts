import { provider } from '../../platform/providers/providers.ts';

/** Does the work once, after the delay; the answer cancels it. */
export type StartTimer = (delayMs: number, work: () => void) => () => void;

export const startTimer: StartTimer = (delayMs, work) => {
  const timer = setTimeout(work, delayMs);
  return () => clearTimeout(timer);
};

export const timerProvider = provider(() => startTimer);
