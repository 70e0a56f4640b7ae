import { LONGEST_NOTICE_MS } from '../../catalog/playback/playback_progress.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

/**
 * A film may be over where it was to go on: in another cut, or when it has no known length. Then it begins
 * anew, once. As long as it may be a notice after all, the film keeps its place.
 */
export class FreshStart {
  /** Of what may be a notice, or was over before the place of the film. */
  place: number | undefined;
  /** To its place, where not every server lets it go. */
  private isOnItsWay = false;
  private isPossible = true;
  private followsNotice = false;
  /** The film itself, from this stream or one before. */
  private hasFilmPlayed = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** Whatever position is told: it isn't that of the film, or not yet. */
  get keepsPlace(): boolean {
    return this.player.isNotice || this.isOnItsWay;
  }

  /** For another title: nothing of it has played. */
  reset(): void {
    this.hasFilmPlayed = false;
  }

  /** For another stream, or a film that comes after a notice. */
  begin(): void {
    this.place = undefined;
    this.isOnItsWay = false;
    this.isPossible = true;
    this.followsNotice = false;
  }

  /** For a stream that broke off and is opened anew: its panel may still count the closed one. */
  expectNotice(): void {
    this.isPossible = true;
  }

  /** Whether the film begins anew in place of ending. */
  replacesEnd(): boolean {
    const { player } = this;
    if (!this.isPossible || !player.opened.resumePosition || player.isSeen) return false;
    this.isPossible = false;
    const { duration } = player.engine.state;
    const mayBeNotice = duration <= LONGEST_NOTICE_MS;
    // Whoever has watched up to there may be asleep.
    if (this.hasFilmPlayed && !mayBeNotice) {
      this.place = duration;
      return false;
    }
    this.place = 0;
    this.followsNotice = duration > 0 && mayBeNotice;
    // Opened past its end, a film of parts only goes back to the last of them.
    const opened = player.openPlayback({ staysPaused: true, keepsTracks: true });
    reportFailureUnawaited(opened, 'player_begin_anew');
    return true;
  }

  followLength(duration: number): void {
    if (this.place === undefined) return;
    // Sent to its place, a shorter cut is over there.
    const isOver = this.followsNotice && this.hasFilmPlayed && duration > LONGEST_NOTICE_MS;
    if (isOver || duration > this.player.place) this.goOn();
  }

  follow(position: number): void {
    const { player } = this;
    const { hasPlayedOn } = player.failures;
    // Who seeks wants to be there, be it the end.
    const isSought = player.view.seekTarget !== undefined;
    if (isSought) this.followsNotice = false;
    if (isSought || hasPlayedOn) this.isPossible = false;
    if (isSought || position >= Math.min(player.place, LONGEST_NOTICE_MS)) this.isOnItsWay = false;
    if (hasPlayedOn && !this.keepsPlace) this.hasFilmPlayed = true;
    if (this.place === undefined) return;
    this.place = position;
    if (!hasPlayedOn) return;
    // Some films never tell their length; the notice has told its own.
    if (this.followsNotice && player.engine.state.duration === 0) this.goOn();
    else if (position > LONGEST_NOTICE_MS) this.stay(position);
  }

  /** The film itself comes after all: panels count a closed stream for some seconds. */
  private goOn(): void {
    const { engine, failures, place } = this.player;
    this.begin();
    this.isOnItsWay = true;
    // Where it is sent it hasn't played yet.
    failures.begin();
    reportFailureUnawaited(engine.seek(place), 'player_go_on');
  }

  /** No notice is that long: the film has a new place. */
  private stay(position: number): void {
    const { player } = this;
    this.place = undefined;
    player.opened = { resumePosition: position };
    player.transport.countRewind(player.place, position);
  }
}
