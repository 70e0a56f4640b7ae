import { useSyncExternalStore } from 'react';
import type { LayoutSize } from './view_size.ts';

/** Of the app's window; the view redraws when it is resized or turned. */
export function useViewSize(viewSize: () => LayoutSize): LayoutSize {
  const read = (): string => JSON.stringify(viewSize());
  return JSON.parse(useSyncExternalStore(listenToSize, read)) as LayoutSize;
}

function listenToSize(redraw: () => void): () => void {
  window.addEventListener('resize', redraw);
  return () => window.removeEventListener('resize', redraw);
}
