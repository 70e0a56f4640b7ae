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
  private isPossible = true;
  /** The film itself, from this stream or one before. */
  private hasFilmPlayed = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** For another title: nothing of it has played. */
  reset(): void {
    this.hasFilmPlayed = false;
  }

  /** For another stream. */
  begin(): void {
    this.place = undefined;
    this.isPossible = true;
  }

  /** Whether the film begins anew in place of ending. */
  replacesEnd(): boolean {
    const { player } = this;
    if (!this.isPossible || !player.request.resumePosition || player.isSeen) return false;
    this.isPossible = false;
    const { duration } = player.engine.state;
    // Whoever has watched up to there may be asleep.
    if (this.hasFilmPlayed && duration > LONGEST_NOTICE_MS) {
      this.place = duration;
      return false;
    }
    this.place = 0;
    // Opened past its end, a film of parts only goes back to the last of them.
    const opened = player.openPlayback({ staysPaused: true, keepsTracks: true });
    reportFailureUnawaited(opened, 'player_begin_anew');
    return true;
  }

  /** The film itself comes after all: panels count a closed stream for some seconds. */
  followLength(duration: number): void {
    const { engine, place } = this.player;
    if (this.place === undefined || duration <= place) return;
    this.place = undefined;
    reportFailureUnawaited(engine.seek(place), 'player_go_on');
  }

  follow(position: number): void {
    const { player } = this;
    const { hasPlayedOn } = player.failures;
    const hasLength = player.engine.state.duration > 0;
    if (!player.isNotice && (hasLength || hasPlayedOn)) this.hasFilmPlayed = true;
    // Who seeks the end wants it.
    if (hasPlayedOn || player.view.seekTarget !== undefined) this.isPossible = false;
    if (this.place === undefined) return;
    this.place = position;
    if (!hasPlayedOn || position <= LONGEST_NOTICE_MS) return;
    this.place = undefined;
    player.opened = { resumePosition: position };
    player.transport.countRewind(player.place, position);
  }
}
