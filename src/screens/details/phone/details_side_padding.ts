import { useSyncExternalStore } from 'react';

const EDGE = 16;
const COLUMN_WIDTH = 760;
const TABLET_SIDE = 600;

interface ScreenSize {
  readonly width: number;
  readonly height: number;
}

/** Left and right, in logical pixels: tablets keep their texts to a column in the middle. */
export function detailsSidePadding({ width, height }: ScreenSize): number {
  const isTablet = Math.min(width, height) >= TABLET_SIDE;
  return EDGE + (isTablet ? Math.max(0, (width - COLUMN_WIDTH) / 2) : 0);
}

export function useDetailsSidePadding(): number {
  return useSyncExternalStore(listenToSize, () =>
    detailsSidePadding({ width: innerWidth, height: innerHeight }),
  );
}

function listenToSize(listener: () => void): () => void {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}
