import { isWithin } from '../../core/environment/clock.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';
import { fittingPicture } from './tracks/fitting_picture.ts';

/** Waits that lie further apart have nothing to do with each other. */
const TOGETHER_MS = 60_000;
/** Whatever comes after such a break tells nothing of what was before, and a shorter time tells nothing at all. */
const BREAK_MS = 1000;
/** More than any line brings at once: a channel's clock has begun anew. */
const JUMP_MS = 60_000;
/** What came in so long a time without a slow moment tells what the line can carry by now. */
const CALM_MS = 600_000;
/** Of what the line has brought: it must also catch up, and is seldom as good all the time. */
const USED_SHARE = 0.7;
/** Many servers send a film no faster than it plays, and from a line like that it seldom runs dry. */
const ENOUGH_SHARE = 0.9;

/** What was loaded up to a place of the film, and when. */
interface Mark {
  readonly at: number;
  readonly loaded: number;
}

/**
 * What follows when data run out amid playing: a film gathers more each time, and what comes in several qualities goes
 * on in one that the line can carry, until that could carry more for long. Each opening begins anew, and so does each
 * place where the film is sent.
 */
export class LineWaits {
  /** Those that came together. */
  private count = 0;
  private lastAt = -Infinity;
  /** Since the last wait, or the last break of the server. */
  private flow: { readonly from: Mark; readonly to: Mark } | undefined;
  /** What has come since the line was last too slow, and how long that took without the server's breaks. */
  private calm = { since: 0, loaded: 0, loadingMs: 0 };
  /** Longer after each larger picture, until one holds: a line may be good for small ones only. */
  private calmMs = CALM_MS;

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
    const { calm, flow } = this;
    const isSameClock = flow !== undefined && isWithin(JUMP_MS, flow.to.loaded, loaded);
    const goesOn = isSameClock && isWithin(BREAK_MS, flow.to.at, to.at);
    this.flow = { from: goesOn ? flow.from : to, to };
    this.calm = {
      since: calm.since,
      loaded: calm.loaded + (isSameClock ? loaded - flow.to.loaded : 0),
      loadingMs: calm.loadingMs + (goesOn ? to.at - flow.to.at : 0),
    };
    if (!isWithin(this.calmMs, calm.since, to.at)) this.tryLargerPicture();
  }

  waitBegan(): void {
    const { engine, now, request, tracks } = this.player;
    const { lastAt, share } = this;
    this.count = isWithin(TOGETHER_MS, lastAt, now) ? this.count + 1 : 1;
    this.lastAt = now;
    this.flow = undefined;
    // On a slow line a channel misses parts, and so seems to come almost as fast as it plays.
    const isTooSlow = share < (request.isLive ? 1 : ENOUGH_SHARE);
    if (isTooSlow) this.calm = { since: now, loaded: 0, loadingMs: 0 };
    const mayChange = isTooSlow && this.count > 1;
    const smaller = mayChange ? fittingPicture(engine.state, share * USED_SHARE) : undefined;
    if (smaller) tracks.selectQuality(smaller);
    // A channel would fall behind by as much.
    else if (!request.isLive) {
      reportFailureUnawaited(engine.gather(this.gatheredSeconds), 'player_gather');
    }
  }

  private tryLargerPicture(): void {
    const { engine, now, tracks, view } = this.player;
    const { buffering, playing } = engine.state;
    // A channel that was paused would lose what came meanwhile.
    const mayChange = playing && !buffering && !view.isBehindLive;
    if (!tracks.quality || !mayChange) return;
    const { loaded, loadingMs } = this.calm;
    this.calm = { since: now, loaded: 0, loadingMs: 0 };
    const times = (loaded / Math.max(1, loadingMs)) * USED_SHARE;
    const larger = fittingPicture(engine.state, Math.max(1, times));
    this.calmMs = larger ? 2 * this.calmMs : CALM_MS;
    if (larger) tracks.selectQuality(larger);
  }

  /** Of what the picture needs, the share that has come. */
  private get share(): number {
    if (!this.flow) return Infinity;
    const { from, to } = this.flow;
    const passedMs = to.at - from.at;
    return passedMs < BREAK_MS ? Infinity : (to.loaded - from.loaded) / passedMs;
  }
}
