import type { Clock } from '../core/environment/clock.ts';
import type { NamedTimers } from '../core/environment/named_timers.ts';
import type { ActiveSourceMap } from '../sources/progress/active_source_map.ts';
import type { SourceIndexWaitNotifier } from '../sources/progress/source_index_waits.ts';
import { SourceKind } from '../sources/records/source_kind.ts';
import type { SourceRecord } from '../sources/records/source_record.ts';
import type { ActivePlayback } from './active_playbacks.ts';
import { SourceSyncTimings } from './source_sync_timings.ts';

/** Work on a source that is held back while the source plays. */
interface SourcePlaybackWait {
  readonly sourceId: string;
  readonly since: Date;
  readonly force: boolean;
  readonly publishStatus: boolean;
  readonly continuation: (force: boolean) => void;
}

export interface WaitingWork {
  /** Names the wait: the id of the source, or that of the guide. */
  readonly key: string;
  readonly source: SourceRecord;
  readonly force: boolean;
  /** Starts the work again, which asks again whether it must wait. */
  readonly continuation: (force: boolean) => void;
  /** Shows people that the source waits. */
  readonly publishStatus?: boolean;
}

export interface PlaybackWaitsOptions {
  readonly timers: NamedTimers;
  readonly clock: Clock;
  readonly statuses: Pick<SourceIndexWaitNotifier, 'set' | 'clear'>;
  readonly playingHere: () => ActiveSourceMap;
  readonly readActivePlaybacks: () => Promise<readonly ActivePlayback[]>;
}

/**
 * Reading a source takes one of the few connections that an account allows, and so may end what
 * somebody watches.
 */
export class PlaybackWaits {
  private readonly waits = new Map<string, SourcePlaybackWait>();

  constructor(private readonly options: PlaybackWaitsOptions) {}

  /** Answers whether the work must wait; then it is started again later. */
  async mustWait(work: WaitingWork): Promise<boolean> {
    const { key, source, force, continuation, publishStatus = false } = work;
    const { clock, statuses, readActivePlaybacks } = this.options;
    if (source.type !== SourceKind.xtream) return false;
    const isHere = [...this.options.playingHere().values()].includes(source.id);
    const playbacks = isHere ? [] : await readActivePlaybacks();
    const isPlaying =
      isHere || playbacks.some(({ sourceId, current }) => sourceId === source.id && !current);
    const now = clock();
    const known = this.waits.get(key);
    const waitedMs = known ? now.getTime() - known.since.getTime() : 0;
    if (!isPlaying || waitedMs >= SourceSyncTimings.longestPlaybackWaitMs) {
      this.end(key);
      return false;
    }
    const wait = {
      sourceId: source.id,
      since: known?.since ?? now,
      force: force || (known?.force ?? false),
      publishStatus: publishStatus || (known?.publishStatus ?? false),
      continuation,
    };
    this.waits.set(key, wait);
    if (wait.publishStatus) statuses.set(source.id, { reason: 'playback', since: wait.since });
    const place = isHere ? 'here' : 'on another device';
    console.log(`[Orvy][index] ${key} waits: the same source is being played (${place})`);
    this.recheckIn(key, SourceSyncTimings.playbackRecheckMs);
    return true;
  }

  /** The work goes on, or is no longer wanted. */
  end(key: string): void {
    const wait = this.waits.get(key);
    this.waits.delete(key);
    this.options.timers.cancel(key);
    if (wait?.publishStatus) this.options.statuses.clear(wait.sourceId, 'playback');
  }

  onLocalPlaybackChanged(playing: ActiveSourceMap, previous: ActiveSourceMap = new Map()): void {
    const still = new Set(playing.values());
    const stopped = new Set([...previous.values()].filter((id) => !still.has(id)));
    for (const [key, { sourceId }] of this.waits) {
      if (stopped.has(sourceId)) this.recheckIn(key, SourceSyncTimings.recheckAfterPlaybackMs);
    }
  }

  /** The wait stays until a look finds no reason for it. */
  private recheckIn(key: string, delayMs: number): void {
    this.options.timers.start(key, delayMs, () => {
      const wait = this.waits.get(key);
      wait?.continuation(wait.force);
    });
  }
}
