/*
 * Offers the system's motion preference as a one-time answer and as a hook that redraws when it
 * changes.
 */
import { useSyncExternalStore } from 'react';

const QUERY = '(prefers-reduced-motion: reduce)';

/** Whether the system asks for as little motion as possible. */
export function prefersReducedMotion(): boolean {
  return typeof matchMedia === 'function' && matchMedia(QUERY).matches;
}

function listenToReducedMotion(listener: () => void): () => void {
  // Where matchMedia is missing there is nothing to follow, and the answer stays false.
  if (typeof matchMedia !== 'function') return () => {};
  const query = matchMedia(QUERY);
  query.addEventListener('change', listener);
  return () => query.removeEventListener('change', listener);
}

export function useReducedMotion(): boolean {
  return useSyncExternalStore(listenToReducedMotion, prefersReducedMotion);
}
