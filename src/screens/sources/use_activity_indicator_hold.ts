import { useEffect } from 'react';
import { activityIndicatorHoldProvider } from '../../core/notifications/app_activities.ts';
import { useProviders } from '../../platform/providers/react.tsx';

/** For a view that itself tells how the work on a source goes on. */
export function useActivityIndicatorHold(isHeld: boolean): void {
  const providers = useProviders();
  useEffect(() => {
    return isHeld ? providers.read(activityIndicatorHoldProvider.notifier).acquire() : undefined;
  }, [providers, isHeld]);
}
