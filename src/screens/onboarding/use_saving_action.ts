import { useRef, useState } from 'react';

/** For a button that saves something and is gone once that is done: a failure is to be shown. */
export function useSavingAction(save: () => Promise<void>) {
  const [hasFailed, setHasFailed] = useState(false);
  const isBusy = useRef(false);
  const run = async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setHasFailed(false);
    try {
      await save();
    } catch (error) {
      console.error('[Orvy][onboarding] not saved:', error);
      setHasFailed(true);
    } finally {
      isBusy.current = false;
    }
  };
  return { run: () => void run(), hasFailed };
}
