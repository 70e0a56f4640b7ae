import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { Notifier, notifierProvider, sameValue } from '../../platform/providers/providers.ts';

export const SourceIndexWaitReason = enumeration('SourceIndexWaitReason', [
  'playback',
  'connectionLimit',
]);
export type SourceIndexWaitReason = ValueOf<typeof SourceIndexWaitReason>;

/** Why the indexing of a source has to wait. */
export interface SourceIndexWait {
  readonly reason: SourceIndexWaitReason;
  readonly since: Date;
  readonly retryAt?: Date;
}

type Waits = ReadonlyMap<string, SourceIndexWait>;

/** The sources whose indexing waits, by id. */
export class SourceIndexWaitNotifier extends Notifier<Waits> {
  build(): Waits {
    return new Map();
  }

  set(sourceId: string, wait: SourceIndexWait): void {
    this.state = new Map(this.state).set(sourceId, wait);
  }

  /** With a reason only a wait for that reason ends. */
  clear(sourceId: string, reason?: SourceIndexWaitReason): void {
    const wait = this.state.get(sourceId);
    if (!wait || (reason !== undefined && wait.reason !== reason)) return;
    this.state = new Map([...this.state].filter(([id]) => id !== sourceId));
  }
}

export const sourceIndexWaitProvider = notifierProvider<Waits, SourceIndexWaitNotifier>(
  SourceIndexWaitNotifier,
  {
    equals: sameValue,
  },
);
