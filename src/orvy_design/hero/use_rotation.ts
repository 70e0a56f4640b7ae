import { useEffect, useRef } from 'react';

/** How long each title is shown. */
export const TURN_MS = 9000;

interface Rotation {
  /** Another one begins a new turn. */
  readonly turn: unknown;
  /** While it stands still, the turn waits where it is. */
  readonly isRunning: boolean;
  readonly onEnd: () => void;
}

/** Moves on when a title was shown long enough. */
export function useRotation({ turn, isRunning, onEnd }: Rotation): void {
  const latest = useRef(onEnd);
  const present = useRef({ turn, leftMs: TURN_MS });
  useEffect(() => {
    latest.current = onEnd;
  });
  useEffect(() => {
    if (present.current.turn !== turn) present.current = { turn, leftMs: TURN_MS };
    if (!isRunning) return undefined;
    const { current } = present;
    const begin = performance.now();
    const timer = setTimeout(() => latest.current(), current.leftMs);
    return () => {
      clearTimeout(timer);
      current.leftMs -= performance.now() - begin;
    };
  }, [turn, isRunning]);
}
