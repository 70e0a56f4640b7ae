import { useEffect, useRef } from 'react';

const BACK_KEYS: readonly string[] = ['GoBack', 'BrowserBack'];

/** Runs on the back key of the system, which would otherwise leave the page of the app. */
export function useSystemBackKey(onBack: (() => void) | undefined): void {
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => {
    const takeKey = (event: KeyboardEvent) => {
      if (event.defaultPrevented || !latest.current || !BACK_KEYS.includes(event.key)) return;
      event.preventDefault();
      if (!event.repeat) latest.current();
    };
    window.addEventListener('keydown', takeKey);
    return () => window.removeEventListener('keydown', takeKey);
  }, []);
}
