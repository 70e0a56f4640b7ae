/*
 * Derives a small pill from the list of activities and the count of holds. Any change of either
 * runs follow, which compares the present ids with those seen last and returns the next state. A
 * timer later hides what was shown, and at most one is pending because hideLater cancels the one
 * before. The phase outlives the visibility: a hidden pill can still be running, which is how the
 * end of the work is noticed.
 */
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';
import { timerProvider } from '../environment/timer.ts';
import { activityIndicatorHoldProvider } from './activity_indicator_hold.ts';
import { type AppActivityCategory, appActivitiesProvider } from './app_activities.ts';

export const ActivityPillPhase = enumeration('ActivityPillPhase', ['idle', 'running', 'done']);
export type ActivityPillPhase = ValueOf<typeof ActivityPillPhase>;

interface ActivityPill {
  readonly phase: ActivityPillPhase;
  readonly isVisible: boolean;
  /** What the present work is about. */
  readonly categories: ReadonlySet<AppActivityCategory>;
}

const SHOWN_MS = 4000;

/** Tells briefly that work in the background began, and that all of it has ended. */
export class ActivityPillState extends Notifier<ActivityPill> {
  /**
   * Ids present at the last look. One that was removed and comes back counts as new.
   */
  private knownIds: ReadonlySet<string> = new Set();
  /**
   * Does nothing until a timer exists, so it can be called at any time.
   */
  private cancelHiding = (): void => undefined;

  build(): ActivityPill {
    this.ref.listen(appActivitiesProvider, () => this.onActivitiesChanged());
    this.ref.listen(activityIndicatorHoldProvider, () => this.onActivitiesChanged());
    this.ref.onDispose(() => this.cancelHiding());
    // Work already under way when the pill is built counts as new and is shown.
    return this.follow({ phase: 'idle', isVisible: false, categories: new Set() });
  }

  private onActivitiesChanged(): void {
    this.state = this.follow(this.state);
  }

  private follow(before: ActivityPill): ActivityPill {
    const activities = this.ref.read(appActivitiesProvider);
    const hasNew = activities.some(({ id }) => !this.knownIds.has(id));
    // Must follow the comparison above, and come before the hold's early return: what begins
    // during a hold is thereby known and isn't told after it.
    this.knownIds = new Set(activities.map(({ id }) => id));
    if (this.ref.read(activityIndicatorHoldProvider) > 0) {
      this.cancelHiding();
      // Idle rather than running, so that work which ends after the hold isn't announced as done
      // either.
      return { ...before, phase: 'idle', isVisible: false };
    }
    if (hasNew) {
      this.hideLater();
      // Categories add up while work goes on, even those of activities that have ended; after done
      // or idle they start afresh.
      const earlier = before.phase === 'running' ? before.categories : [];
      const categories = new Set([...earlier, ...activities.map(({ category }) => category)]);
      return { phase: 'running', isVisible: true, categories };
    }
    if (activities.length > 0 || before.phase !== 'running') return before;
    this.hideLater('idle');
    return { ...before, phase: 'done', isVisible: true };
  }

  private hideLater(nextPhase?: ActivityPillPhase): void {
    this.cancelHiding();
    this.cancelHiding = this.ref.read(timerProvider)(SHOWN_MS, () => {
      // Reads the state when the time is up, not when the timer was set.
      const { state } = this;
      this.state = { ...state, phase: nextPhase ?? state.phase, isVisible: false };
    });
  }
}

export const activityPillProvider = notifierProvider(ActivityPillState, { auto: true });
