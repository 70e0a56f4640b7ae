import type { StartTimer } from '../../core/environment/timer.ts';
import type { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import type { SyncBackoff } from './sync_backoff.ts';
import type { SyncCycle } from './sync_cycle.ts';
import type { SyncPullOptions, SyncPullResult } from './sync_puller.ts';
import type { SyncPushResult } from './sync_pusher.ts';

/** Somebody may go on changing sources. */
const MOST_LAST_PUSHES = 5;
/** Then a cycle is broken off: people wait for their profile. */
const PATIENCE_MS = 5_000;

/** What a cycle does, one after the other. */
export interface SyncSteps {
  /** None without an account, a profile or a backend that can be reached. */
  readonly begin: () => SyncCycle | undefined;
  /** Without it nothing is sent or read. */
  readonly prepare: (cycle: SyncCycle) => Promise<void>;
  readonly push: (cycle: SyncCycle) => Promise<SyncPushResult>;
  readonly pull: (cycle: SyncCycle, options: SyncPullOptions) => Promise<SyncPullResult>;
  /**
   * Sends what may only follow a pull that read everything. Its answer doesn't tell what the backend has now:
   * the change may have arrived long ago, and others may have changed the same since. So all is read again,
   * and then the next change goes.
   */
  readonly pushLast: (cycle: SyncCycle) => Promise<SyncPushResult>;
}

export interface SyncRunOptions {
  /** Also while the engine waits after a failure. */
  readonly force: boolean;
}

interface SyncEngineOptions {
  readonly steps: SyncSteps;
  readonly backoff: SyncBackoff;
  readonly startTimer: StartTimer;
  readonly onFailure: (failure: Error) => void;
}

/** Keeps this device and the backend in step, one cycle at a time. Nobody hears of its failures. */
export class SyncEngine {
  /** Kinds of which a cycle may have changed the local data. */
  readonly changedKinds = new Broadcast<ReadonlySet<SyncEntity>>();
  /** Changes that the backend refused. */
  readonly rejectedOps = new Broadcast<SyncOp>();
  private cycle?: SyncCycle;
  private running?: Promise<void>;
  private isStarting = false;
  private followUp?: Promise<void>;
  private isFollowUpForced = false;
  private pauses = 0;

  constructor(private readonly options: SyncEngineOptions) {}

  /** Ends with the cycle that takes the request in; those made while one runs share the next. */
  async run({ force }: SyncRunOptions): Promise<void> {
    if (this.pauses > 0) return;
    if (!this.running) {
      if (force || !this.options.backoff.isWaiting) await this.start();
    } else if (this.isStarting) {
      await this.running;
    } else {
      this.isFollowUpForced ||= force;
      this.followUp ??= this.running.then(() => this.runFollowUp());
      await this.followUp;
    }
  }

  /** Does the work while no cycle writes anything: who is signed in, or which profile is open, may change. */
  async runPaused<Result>(work: () => Promise<Result>): Promise<Result> {
    this.pauses++;
    try {
      await this.endCycle();
      return await work();
    } finally {
      this.pauses--;
    }
  }

  /** Nothing runs any more. */
  dispose(): void {
    this.pauses = Infinity;
    this.cycle?.end();
    this.cycle?.abort();
  }

  private start(): Promise<void> {
    this.isStarting = true;
    queueMicrotask(() => (this.isStarting = false));
    this.running = this.runCycle().finally(() => (this.running = undefined));
    return this.running;
  }

  private runFollowUp(): Promise<void> {
    const force = this.isFollowUpForced;
    this.followUp = undefined;
    this.isFollowUpForced = false;
    return this.run({ force });
  }

  private async runCycle(): Promise<void> {
    const { steps, backoff, onFailure } = this.options;
    const cycle = steps.begin();
    if (!cycle) return;
    this.cycle = cycle;
    const failures: Error[] = [];
    const attempt = async <T>(step: (cycle: SyncCycle) => Promise<T>): Promise<T | undefined> => {
      try {
        cycle.requireCurrent();
        return await step(cycle);
      } catch (error) {
        failures.push(error instanceof Error ? error : new Error(String(error)));
        return undefined;
      }
    };

    await attempt(steps.prepare);
    if (failures.length === 0) {
      const pushed = await attempt(steps.push);
      // What can't be sent keeps nobody from reading.
      const options: SyncPullOptions = { isToRepeat: !pushed };
      const pull = () => attempt(() => steps.pull(cycle, options));
      let pulled = await pull();
      if (pulled) backoff.reset();
      const pushes = [pushed];
      const pulls = [pulled];
      while (pulled?.isUpToDate && pushes.length <= MOST_LAST_PUSHES) {
        const last = await attempt(steps.pushLast);
        pushes.push(last);
        pulled = last?.hasAnswers ? await pull() : undefined;
        pulls.push(pulled);
      }
      for (const op of pushes.flatMap((push) => push?.rejected ?? [])) this.rejectedOps.send(op);
      const kinds = [...pushes, ...pulls].flatMap((result) => [...(result?.changedKinds ?? [])]);
      if (kinds.length > 0) this.changedKinds.send(new Set(kinds));
    }
    // What fails since another profile takes over says nothing of the backend.
    if (!cycle.isCurrent) return;
    for (const failure of failures) {
      backoff.recordFailure();
      onFailure(failure);
    }
  }

  /** Waits a little for the request that is on its way: it still belongs to the profile that goes. */
  private async endCycle(): Promise<void> {
    const { cycle, running } = this;
    if (!cycle || !running) return;
    cycle.end();
    let stopTimer = (): void => undefined;
    const timeout = new Promise<void>((resolve) => {
      stopTimer = this.options.startTimer(PATIENCE_MS, resolve);
    });
    await Promise.race([running, timeout]);
    stopTimer();
    cycle.abort();
  }
}
