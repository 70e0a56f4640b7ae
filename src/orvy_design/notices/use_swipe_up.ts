/*
 * Turns pointer events into an upward drag of the element that carries the returned handlers. A
 * press stores the start, moves shift the element, and the release either calls onSwiped or puts
 * it back. Without a stored start, moves and releases do nothing.
 */
import { useRef, type PointerEvent } from 'react';

/** Share of its height by which the element must have moved, and how fast it counts earlier. */
const FAR_ENOUGH = 0.4;
const FAST_PX_PER_MS = 0.7;

/** Lets a finger push an element away upwards. */
export function useSwipeUp(onSwiped: () => void) {
  const start = useRef<{ readonly y: number; readonly time: number }>(undefined);

  // Never negative, so dragging downwards leaves the element in place.
  const distance = (event: PointerEvent) =>
    start.current ? Math.max(0, start.current.y - event.clientY) : 0;
  const end = (event: PointerEvent<HTMLElement>, isSwipe: boolean) => {
    start.current = undefined;
    // After a swipe the element stays where the finger left it.
    if (isSwipe) onSwiped();
    else event.currentTarget.style.translate = '';
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.isPrimary) start.current = { y: event.clientY, time: event.timeStamp };
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      if (!start.current) return;
      event.currentTarget.style.translate = `0 ${-distance(event)}px`;
    },
    onPointerUp(event: PointerEvent<HTMLElement>) {
      if (!start.current) return;
      const moved = distance(event);
      // At least 1 ms, so that equal time stamps don't divide by zero.
      const speed = moved / Math.max(1, event.timeStamp - start.current.time);
      // At a height of 100 px, 41 px is far enough at any speed; 15 px counts only when quick, as
      // in 20 ms (0.75 px per ms).
      const isFar = moved > FAR_ENOUGH * event.currentTarget.offsetHeight;
      end(event, isFar || (moved > 10 && speed > FAST_PX_PER_MS));
    },
    onPointerCancel: (event: PointerEvent<HTMLElement>) => end(event, false),
  };
}
