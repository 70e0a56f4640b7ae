import { useEffect, useState } from 'react';
import { useProvider } from '../../platform/providers/react.tsx';
import { timerProvider } from './timer.ts';

/** A typed text as it was when the typing last paused. That it was emptied counts at once. */
export function useSettledText(text: string, pauseMs: number): string {
  const startTimer = useProvider(timerProvider);
  const [settled, setSettled] = useState(text);
  const isEmpty = text.trim() === '';
  useEffect(
    () => startTimer(isEmpty ? 0 : pauseMs, () => setSettled(text)),
    [startTimer, pauseMs, isEmpty, text],
  );
  return isEmpty ? text : settled;
}
