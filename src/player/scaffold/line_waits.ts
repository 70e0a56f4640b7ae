import { isWithin } from '../../core/environment/clock.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';
import { smallerPicture } from './tracks/smaller_picture.ts';

/** Waits that lie further apart have nothing to do with each other. */
const TOGETHER_MS = 60_000;
/** Whatever comes after such a break tells nothing of what was before, and a shorter time tells nothing at all. */
const BREAK_MS = 1000;
/** Many servers send a film no faster than it plays, and from a line like that it seldom runs dry. */
const ENOUGH_SHARE = 0.9;

/** What was loaded up to a place of the film, and when. */
interface Mark {
  readonly at: number;
  readonly loaded: number;
}

/**
 * What follows when data run out amid playing: a film gathers more each time, and what comes in several qualities goes
 * on in one that the line can carry. Each opening begins anew, and so does each place where the film is sent.
 */
export class LineWaits {
  /** Those that came together. */
  private count = 0;
  private lastAt = -Infinity;
  /** Since the last wait, or the last break of the server. */
  private flow: { readonly from: Mark; readonly to: Mark } | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** What the engine loads before a film goes on. */
  get gatheredSeconds(): number {
    return 2 ** Math.max(0, this.count - 1);
  }

  begin(): void {
    this.count = 0;
    this.flow = undefined;
  }

  followLoading(loaded: number): void {
    const to = { at: this.player.now, loaded };
    const { flow } = this;
    // A channel's clock may begin anew.
    const goesOn = flow && isWithin(BREAK_MS, flow.to.at, to.at) && loaded >= flow.to.loaded;
    this.flow = { from: goesOn ? flow.from : to, to };
  }

  waitBegan(): void {
    const { engine, now, request, tracks } = this.player;
    const { lastAt, share } = this;
    this.count = isWithin(TOGETHER_MS, lastAt, now) ? this.count + 1 : 1;
    this.lastAt = now;
    this.flow = undefined;
    // On a slow line a channel misses parts, and so seems to come almost as fast as it plays.
    const isTooSlow = this.count > 1 && share < (request.isLive ? 1 : ENOUGH_SHARE);
    const smaller = isTooSlow ? smallerPicture(engine.state, share) : undefined;
    if (smaller) tracks.selectQuality(smaller);
    // A channel would fall behind by as much.
    else if (!request.isLive) {
      reportFailureUnawaited(engine.gather(this.gatheredSeconds), 'player_gather');
    }
  }

  /** Of what the picture needs, the share that has come. */
  private get share(): number {
    if (!this.flow) return Infinity;
    const { from, to } = this.flow;
    const passedMs = to.at - from.at;
    return passedMs < BREAK_MS ? Infinity : (to.loaded - from.loaded) / passedMs;
  }
}
