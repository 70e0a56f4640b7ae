/*
 * Decides from the playback position whether the card for the next episode is shown, what it
 * counts down to, and when that episode starts by itself. A position enters at updateUpNext, which
 * gets the times from planUpNext and passes the remaining time to showCard. The card itself lives
 * in the player's view, while the fields here remember the streak, a start under way and a
 * dismissal. Without a call of begin for the new episode, the last two would keep its card away.
 */
import { isEpisodePlayback, nextListedEpisode } from '../../../catalog/episodes/listed_episode.ts';
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { planUpNext, type UpNextPlan } from './plan_up_next.ts';

const LATE_MS = 500;
const START_EARLY_MS = 500;
/** Who has slept through that many episodes is asked. */
const MAX_AUTOMATIC_STARTS = 3;

export const UpNextMode = enumeration('UpNextMode', ['countdown', 'manual', 'stillWatching']);
export type UpNextMode = ValueOf<typeof UpNextMode>;

/** The card that announces the next episode. */
export interface UpNextState {
  readonly mode: UpNextMode;
  readonly secondsLeft: number;
  readonly totalMs: number;
  /** Who came past the time of the next episode sees the end of this one. */
  readonly isLate: boolean;
}

/** Announces the next episode, and starts it when nobody objects. */
export class UpNext {
  private autoplayStreak = 0;
  private isAdvancing = false;
  private isDismissed = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** Whether the next episode may start although nobody asks for it. */
  get mayAutoplay(): boolean {
    const isAnybodyThere = this.autoplayStreak < MAX_AUTOMATIC_STARTS;
    return this.player.inputs.autoplay && !this.isDismissed && isAnybodyThere;
  }

  begin(): void {
    this.isAdvancing = false;
    this.isDismissed = false;
    this.player.show({ upNext: undefined });
  }

  /** Somebody is there. */
  resetAutoplayStreak(): void {
    this.autoplayStreak = 0;
  }

  countStart(automatic: boolean): void {
    // Three automatic starts in a row bring the streak to 3, and the next card asks instead of
    // counting down.
    this.autoplayStreak = automatic ? this.autoplayStreak + 1 : 0;
  }

  updateUpNext(position: number): void {
    const { player } = this;
    const { view, episodes, episodeContext } = player;
    if (episodes.isNavigating || this.isDismissed || this.isAdvancing || view.failure) return;
    const plan = this.plan();
    if (!plan || position < plan.cardAt) {
      this.hideUpNextCard();
      return;
    }
    const { announcedEpisode } = player.inputs;
    if (!nextListedEpisode(view.request) && !view.nextRequest && !announcedEpisode) {
      this.hideUpNextCard();
      // Nothing is known to follow yet, so the card stays away until a later position finds
      // something.
      episodeContext.requestNextPrefetchOnce();
      return;
    }
    // Lateness is settled when the card first appears and then kept. Who jumps to 44:10 of 45:00
    // with the start at 44:00 is late, and the card counts 50 seconds to the end.
    const isLate = view.upNext?.isLate ?? position > plan.nextAt + LATE_MS;
    const endsAt = isLate ? player.engine.state.duration : plan.nextAt;
    this.showCard(endsAt - position, { totalMs: endsAt - plan.cardAt, isLate });
  }

  /** For what went on while nothing could be announced: an end is told only once. */
  catchUp(): void {
    const { engine, lastPosition } = this.player;
    const { completed, duration } = engine.state;
    // A completed episode counts as standing at its full duration, whatever position was told
    // last.
    const position = completed ? duration : lastPosition;
    if (position !== undefined) this.updateUpNext(position);
  }

  dismissUpNext(): void {
    this.isDismissed = true;
    this.hideUpNextCard();
  }

  stopStillWatching(): void {
    const { engine, inputs } = this.player;
    this.dismissUpNext();
    reportFailureUnawaited(engine.pause(), 'player_still_watching_stop');
    if (!inputs.embedded) inputs.onExit();
  }

  private plan(): UpNextPlan | undefined {
    const { engine, inputs, isNotice, request } = this.player;
    if (!isEpisodePlayback(request) || isNotice) return undefined;
    // With autoplay off the chosen timing is passed over, and the card waits for the last 30
    // seconds.
    const timing = inputs.autoplay ? inputs.nextEpisodeTiming : 'end';
    return planUpNext(engine.state.duration, inputs.nextEpisodeOffset, timing);
  }

  private showCard(remaining: number, course: Pick<UpNextState, 'totalMs' | 'isLate'>): void {
    const { player } = this;
    const shown = player.view.upNext;
    const mode = shown?.mode ?? this.chooseMode();
    const secondsLeft = Math.max(0, Math.ceil(remaining / 1000));
    // The view changes only with the shown second: 9400 ms and 9100 ms left both read 10.
    if (shown?.secondsLeft !== secondsLeft) {
      player.show({ upNext: { mode, secondsLeft, ...course } });
    }
    if (mode !== 'countdown' || remaining > START_EARLY_MS) return;
    // Set before the start, because a further position during it would otherwise start the episode
    // twice.
    this.isAdvancing = true;
    void player.episodes.playNextEpisode({ automatic: true, isSeen: true });
  }

  private hideUpNextCard(): void {
    this.player.show({ upNext: undefined });
  }

  private chooseMode(): UpNextMode {
    if (!this.player.inputs.autoplay) return 'manual';
    return this.autoplayStreak < MAX_AUTOMATIC_STARTS ? 'countdown' : 'stillWatching';
  }
}
