import { useCallback, useEffect, useRef } from 'react';

/** `const isShown = useIsShown()`: for what comes back later, whether the view is still there. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(() => isShown.current, []);
}
