/*
 * Connects the browser's events to the tracker for as long as the component is mounted, and
 * renders its children unchanged. A new tracker detaches the old one first.
 */
import { type ReactNode, useEffect } from 'react';
import type { ActivityTracker } from './activity_tracker.ts';

const INTERACTIONS = ['keydown', 'pointerdown', 'pointermove', 'wheel'] as const;

export interface ActivityTrackerGateProps {
  readonly tracker: ActivityTracker;
  readonly children: ReactNode;
}

/** Tells the tracker of every key and pointer, whoever handles them, and whether the app is seen. */
export function ActivityTrackerGate({ tracker, children }: ActivityTrackerGateProps) {
  useEffect(() => {
    const attached = new AbortController();
    const { signal } = attached;
    const markInteraction = () => tracker.markInteraction();
    const followVisibility = () => tracker.setActive(document.visibilityState === 'visible');
    for (const name of INTERACTIONS) {
      // Capturing on the window comes before the handlers of the views, so their stopPropagation
      // hides nothing. Passive listeners don't hold up scrolling.
      window.addEventListener(name, markInteraction, { capture: true, passive: true, signal });
    }
    document.addEventListener('visibilitychange', followVisibility, { signal });
    // The event tells only of changes, so the present state is reported by hand.
    followVisibility();
    return () => {
      attached.abort();
      tracker.setActive(false);
    };
  }, [tracker]);
  return children;
}
