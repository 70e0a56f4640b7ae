import { IdSetNotifier } from '../../platform/providers/id_set_notifier.ts';
import { Notifier, notifierProvider, sameValue } from '../../platform/providers/providers.ts';

/** Why the last refresh of a guide failed. */
export interface GuideRefreshState {
  /** A source error code. */
  readonly errorCode: string;
  /** Its server refuses for good: it is left alone for long, unless people ask it again. */
  readonly blocked: boolean;
}

type States = ReadonlyMap<string, GuideRefreshState>;

/** The guides whose last refresh failed, by their ids. */
export class GuideStatusMapNotifier extends Notifier<States> {
  build(): States {
    return new Map();
  }

  set(guideId: string, state: GuideRefreshState): void {
    this.state = new Map(this.state).set(guideId, state);
  }

  clear(guideId: string): void {
    if (!this.state.has(guideId)) return;
    this.state = new Map([...this.state].filter(([id]) => id !== guideId));
  }
}

export const guideRefreshStatesProvider = notifierProvider<States, GuideStatusMapNotifier>(
  GuideStatusMapNotifier,
  { equals: sameValue },
);

/** The ids of the guides that are being downloaded. */
export const guideRefreshingProvider = notifierProvider(IdSetNotifier);
