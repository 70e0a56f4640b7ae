import { useEffect } from 'react';
import { activityIndicatorHoldProvider } from '../../core/notifications/activity_indicator_hold.ts';
import { useProviders } from '../../platform/providers/react.tsx';

/** For a view that itself tells how the work on a source goes on. */
export function useActivityIndicatorHold(isHeld: boolean): void {
  const providers = useProviders();
  useEffect(() => {
    if (!isHeld) return undefined;
    const hold = providers.read(activityIndicatorHoldProvider.notifier);
    hold.acquire();
    return () => hold.release();
  }, [providers, isHeld]);
}
