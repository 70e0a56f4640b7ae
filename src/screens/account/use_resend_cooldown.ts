/*
 * Holds the seconds left, from 30 down to 0.
 */
import { useEffect, useState } from 'react';

const COOLDOWN_S = 30;

/** Counts down until a mail may be sent again. */
export function useResendCooldown() {
  const [waitS, setWaitS] = useState(0);
  const isWaiting = waitS > 0;
  // Depends on isWaiting instead of waitS, so one interval serves the whole countdown.
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setInterval(() => setWaitS((left) => Math.max(0, left - 1)), 1000);
    return () => clearInterval(timer);
  }, [isWaiting]);
  return { waitS, startResendCooldown: () => setWaitS(COOLDOWN_S) };
}
