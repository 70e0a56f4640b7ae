import {
  endsTitle,
  LONGEST_NOTICE_MS,
  SHORTEST_TITLE_MS,
} from '../../../catalog/playback/playback_progress.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { NEAR_PLACE_MS } from './transport.ts';

/** What the present stream plays, and so what its end means. */
type Stage =
  /** Nothing yet, or not for long: the film may be over where it was to go on. */
  | 'opened'
  /** Perhaps a notice: the film has played before, and its panel may still count that stream. */
  | 'notice expected'
  /** What follows a notice. */
  | 'after notice'
  /** The film before its place, where not every server lets it go; or a notice that has no length. */
  | 'on its way'
  /** What the viewer watches: its end is the end. */
  | 'settled';

/**
 * A film may be over where it was to go on: in another cut, or when it has no known length. Then it begins
 * anew, once. As long as it may be a notice after all, the film keeps its place.
 */
export class FreshStart {
  /** Of what may be a notice, or was over before the place of the film. */
  place: number | undefined;
  private stage: Stage = 'opened';
  /** The film itself, from this stream or one before. */
  private hasFilmPlayed = false;
  /** After a notice that has played out. After each, notices could repeat for ever. */
  private hasAskedAgain = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** Whatever position is told: it isn't that of the film, or not yet. */
  get keepsPlace(): boolean {
    return this.player.isNotice || this.awaitsFilm;
  }

  private get awaitsFilm(): boolean {
    return this.stage === 'notice expected' || this.stage === 'on its way';
  }

  /** For another title: nothing of it has played. */
  reset(): void {
    this.hasFilmPlayed = false;
  }

  /** For another stream, or another try of the viewer. */
  begin(): void {
    this.place = undefined;
    this.stage = this.hasFilmPlayed ? 'notice expected' : 'opened';
    this.hasAskedAgain = false;
  }

  /** For a stream that broke off and is opened anew. */
  expectNotice(): void {
    this.stage = 'notice expected';
  }

  /** Whether the film begins anew in place of ending. */
  replacesEnd(): boolean {
    const { player, stage } = this;
    const { resumePosition } = player.opened;
    if (!resumePosition || player.isSeen) return false;
    const { duration, position } = player.engine.state;
    const length = duration || position;
    // A short film that was left at its end is over there, and doesn't begin again.
    const endsBeforePlace = length + NEAR_PLACE_MS <= resumePosition;
    const wasShortNotice = length < SHORTEST_TITLE_MS && endsBeforePlace;
    const mayBeginAnew = stage === 'opened' || stage === 'notice expected';
    if (!mayBeginAnew && (this.hasAskedAgain || !wasShortNotice)) return false;
    this.stage = 'settled';
    const mayBeNotice = duration <= LONGEST_NOTICE_MS;
    // Whoever has watched up to there may be asleep.
    if (this.hasFilmPlayed && !mayBeNotice) {
      this.place = duration;
      return false;
    }
    this.place = 0;
    const wasNotice = duration > 0 || stage !== 'opened';
    if (mayBeNotice && wasNotice) this.stage = 'after notice';
    this.hasAskedAgain ||= !mayBeginAnew || player.failures.hasPlayedOn;
    // Opened past its end, a film of parts only goes back to the last of them.
    const opened = player.openPlayback({ staysPaused: true });
    reportFailureUnawaited(opened, 'player_begin_anew');
    return true;
  }

  /** The viewer wants to go on, and what has ended was a notice: by now the film itself may come. */
  replacesNotice(): boolean {
    const { player } = this;
    const { engine, opened, request } = player;
    const { completed, duration, position } = engine.state;
    if (!completed || request.isLive || player.isSeen) return false;
    if (this.keepsPlace) {
      if (duration > LONGEST_NOTICE_MS) return false;
    } else {
      if (duration > 0 || position >= SHORTEST_TITLE_MS) return false;
      // It had no length, so its end was taken for a place in the film.
      player.lastPosition = opened.resumePosition || undefined;
    }
    this.begin();
    reportFailureUnawaited(player.openPlayback(), 'player_after_notice');
    return true;
  }

  followLength(duration: number): void {
    if (this.place === undefined) return;
    // Sent to its place, a shorter cut is over there.
    const isAfterNotice = this.stage === 'after notice';
    const isOver = isAfterNotice && this.hasFilmPlayed && duration > LONGEST_NOTICE_MS;
    if (isOver || endsTitle(this.player.opened, duration)) this.goOn();
  }

  follow(position: number): void {
    const { player } = this;
    const { hasPlayedOn } = player.failures;
    const hasLength = player.engine.state.duration > 0;
    const isFarFromPlace = !this.isFilmAt(position + NEAR_PLACE_MS);
    if (this.awaitsFilm && this.isFilmAt(position)) this.stage = 'opened';
    else if (this.stage === 'opened' && !hasLength && isFarFromPlace) this.stage = 'on its way';
    // Who seeks wants to be there, be it the end.
    const isSought = player.view.seekTarget !== undefined;
    if (isSought || (hasPlayedOn && this.stage === 'opened')) this.stage = 'settled';
    if (hasPlayedOn && !this.keepsPlace) {
      this.hasFilmPlayed = true;
      this.hasAskedAgain = false;
    }
    if (this.place === undefined) return;
    this.place = position;
    if (!hasPlayedOn) return;
    // Some films never tell their length; the notice has told its own.
    if (this.stage === 'after notice' && !hasLength) this.goOn();
    else if (position > LONGEST_NOTICE_MS) this.stay(position);
  }

  /** Whether the film has come to its place, or what plays is too long for a notice. */
  private isFilmAt(position: number): boolean {
    const { isNotice, place } = this.player;
    return position >= LONGEST_NOTICE_MS || (position >= place && !isNotice);
  }

  /** The film itself comes after all: panels count a closed stream for some seconds. */
  private goOn(): void {
    const { engine, failures, place } = this.player;
    this.place = undefined;
    this.stage = 'on its way';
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
