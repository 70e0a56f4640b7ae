/*
 * Holds the list of background work under way, which features fill by id through upsert and
 * remove. The providers below derive from it whether there is any work and how it is labelled. The
 * list is replaced on every change and never altered in place, so a list handed out earlier stays
 * as it was.
 */
import {
  Notifier,
  notifierProvider,
  provider,
  sameValue,
} from '../../platform/providers/providers.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const AppActivityCategory = enumeration('AppActivityCategory', ['sync', 'epg']);
export type AppActivityCategory = ValueOf<typeof AppActivityCategory>;

/** Work in the background that people may want to know of. */
export interface AppActivity {
  readonly id: string;
  readonly label: string;
  readonly category: AppActivityCategory;
}

export class AppActivityListNotifier extends Notifier<readonly AppActivity[]> {
  build(): readonly AppActivity[] {
    return [];
  }

  upsert(activity: AppActivity): void {
    // A known id keeps its place in the list and gets the new label and category; findIndex gives
    // -1 for a new one, which goes to the end.
    const index = this.state.findIndex(({ id }) => id === activity.id);
    this.state = index < 0 ? [...this.state, activity] : this.state.with(index, activity);
  }

  remove(id: string): void {
    // An unknown id removes nothing.
    this.state = this.state.filter((activity) => activity.id !== id);
  }
}

export const appActivitiesProvider = notifierProvider<
  readonly AppActivity[],
  AppActivityListNotifier
>(AppActivityListNotifier, { equals: sameValue });

export const hasBackgroundActivityProvider = provider((ref) =>
  ref.watch(appActivitiesProvider, (activities) => activities.length > 0),
);

export const backgroundActivityLabelsProvider = provider((ref) =>
  ref.watch(appActivitiesProvider, (activities) => activities.map(({ label }) => label)),
);
