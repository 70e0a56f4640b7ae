import { useCallback, useEffect, useRef } from 'react';

/** `const leaving = useLeavingSignal()`: for work that is to end when its page is left. */
export function useLeavingSignal(): () => AbortSignal | undefined {
  const controller = useRef<AbortController>(undefined);
  useEffect(() => {
    const own = new AbortController();
    controller.current = own;
    return () => own.abort();
  }, []);
  return useCallback(() => controller.current?.signal, []);
}
