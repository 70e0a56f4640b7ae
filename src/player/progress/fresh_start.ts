import { endsTitle, LONGEST_NOTICE_MS } from '../../catalog/playback/playback_progress.ts';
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
  /** What ends before the film is back at its place is a notice: the panel still counts the stream before. */
  private expectsNotice = false;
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
    this.isPossible = true;
    this.followsNotice = false;
    this.isOnItsWay = this.hasFilmPlayed;
    this.expectsNotice = this.hasFilmPlayed;
  }

  /** The film's stream has broken off: its panel may still count it when the next one is opened. */
  expectNotice(): void {
    this.isPossible = true;
    this.isOnItsWay = true;
    this.expectsNotice = true;
  }

  /** Whether the film begins anew in place of ending. */
  replacesEnd(): boolean {
    const { player, expectsNotice } = this;
    const isOver = !this.isPossible || this.isOnItsWay;
    if (isOver && !expectsNotice) return false;
    if (!player.opened.resumePosition || player.isSeen) return false;
    this.isPossible = false;
    this.isOnItsWay = false;
    this.expectsNotice = false;
    const { duration } = player.engine.state;
    const mayBeNotice = duration <= LONGEST_NOTICE_MS;
    // Whoever has watched up to there may be asleep.
    if (this.hasFilmPlayed && !mayBeNotice) {
      this.place = duration;
      return false;
    }
    this.place = 0;
    this.followsNotice = mayBeNotice && (duration > 0 || expectsNotice);
    // Opened past its end, a film of parts only goes back to the last of them.
    const opened = player.openPlayback({ staysPaused: true, keepsTracks: true });
    reportFailureUnawaited(opened, 'player_begin_anew');
    return true;
  }

  /** The viewer wants to go on, and what has ended was a notice: by now the film itself may come. */
  replacesNotice(): boolean {
    const { player } = this;
    const { engine, request } = player;
    const isFilm = !this.keepsPlace || engine.state.duration > LONGEST_NOTICE_MS;
    if (request.isLive || isFilm) return false;
    this.begin();
    reportFailureUnawaited(player.openPlayback({ keepsTracks: true }), 'player_after_notice');
    return true;
  }

  followLength(duration: number): void {
    if (this.place === undefined) return;
    // Sent to its place, a shorter cut is over there.
    const isOver = this.followsNotice && this.hasFilmPlayed && duration > LONGEST_NOTICE_MS;
    if (isOver || endsTitle(this.player.opened, duration)) this.goOn();
  }

  follow(position: number): void {
    const { player } = this;
    const { hasPlayedOn } = player.failures;
    // Who seeks wants to be there, be it the end.
    const isSought = player.view.seekTarget !== undefined;
    if (isSought) this.followsNotice = false;
    if (isSought || hasPlayedOn) this.isPossible = false;
    const isThere = position >= Math.min(player.place, LONGEST_NOTICE_MS);
    if (isSought || isThere) this.isOnItsWay = false;
    if (isSought || (isThere && !player.isNotice)) this.expectsNotice = false;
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
    this.expectsNotice = false;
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
