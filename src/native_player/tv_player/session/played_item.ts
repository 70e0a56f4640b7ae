import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { isWithin } from '../../../core/environment/clock.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import type { AppLine } from './app_line.ts';
import type { KeptResult } from './kept_result.ts';

const TELL_EVERY_MS = 1000;
const KEEP_EVERY_MS = 5000;

interface ItemOrder {
  readonly epoch: number;
  readonly alternates: readonly StreamCandidate[];
  /** None for a channel. */
  readonly recovery: JsonObject | undefined;
}

/** One film, episode or channel: tells the app how far it is, and keeps that for after a crash. */
export class PlayedItem {
  private readonly rewindsBefore: number;
  private lastTold = -Infinity;
  private lastKept = -Infinity;

  constructor(
    readonly order: ItemOrder,
    private readonly player: PlayerScaffoldState | undefined,
    private readonly app: AppLine,
    private readonly kept: KeptResult,
  ) {
    this.rewindsBefore = player?.transport.rewind.count ?? 0;
  }

  /** As the app hears it; a channel has no place. */
  get place() {
    const { player } = this;
    const isFilm = player && !player.request.isLive;
    return {
      positionMs: isFilm ? player.place : 0,
      durationMs: (isFilm && player.duration) || null,
      epoch: this.order.epoch,
      rewinds: (player?.transport.rewind.count ?? 0) - this.rewindsBefore,
    };
  }

  /** The engine tells it ten times a second. */
  tellPlace(now: number): void {
    const { player } = this;
    if (!player?.isMounted || player.request.isLive) return;
    const { playing, buffered } = player.engine.state;
    // What moves while it is paused was sought, or is the picture that it stopped at.
    if (!playing || !isWithin(KEEP_EVERY_MS, this.lastKept, now)) this.keepPlace(now);
    if (isWithin(TELL_EVERY_MS, this.lastTold, now)) return;
    this.lastTold = now;
    this.app.tell('progress', { ...this.place, bufferedMs: buffered });
  }

  pause(now: number): void {
    this.keepPlace(now);
    this.app.tell('paused', { ...this.place, isLive: false });
  }

  private keepPlace(now: number): void {
    const { recovery } = this.order;
    if (!recovery) return;
    this.lastKept = now;
    reportFailureUnawaited(this.kept.keep(this.place, recovery), 'tv_player_keep_place');
  }
}
