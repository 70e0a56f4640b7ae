import { useCallback, useSyncExternalStore } from 'react';

/** Whether the window is at least that wide, in logical pixels; the view redraws when that changes. */
export function useIsWideScreen(fromPx: number): boolean {
  const query = `(width >= ${fromPx}px)`;
  const subscribe = useCallback(
    (redraw: () => void) => {
      const media = matchMedia(query);
      media.addEventListener('change', redraw);
      return () => media.removeEventListener('change', redraw);
    },
    [query],
  );
  return useSyncExternalStore(subscribe, () => matchMedia(query).matches);
}
