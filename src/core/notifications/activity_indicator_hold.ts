import { Notifier, notifierProvider, provider } from '../../platform/providers/providers.ts';
import { appActivitiesProvider } from './app_activities.ts';

/** Counts the screens that must not be disturbed by what goes on in the background. */
export class ActivityIndicatorHold extends Notifier<number> {
  build(): number {
    return 0;
  }

  acquire(): void {
    this.state++;
  }

  release(): void {
    this.state--;
  }
}

export const activityIndicatorHoldProvider = notifierProvider(ActivityIndicatorHold);

/** What may be shown of the work in the background. */
export const visibleActivitiesProvider = provider((ref) => {
  const activities = ref.watch(appActivitiesProvider);
  return ref.watch(activityIndicatorHoldProvider, (count) => count > 0) ? [] : activities;
});
