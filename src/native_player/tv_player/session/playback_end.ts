import { isEpisodePlayback } from '../../../catalog/episodes/listed_episode.ts';
import { limitWait } from '../../../core/environment/limit_wait.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import type { TvSession } from './tv_session.ts';

const NOTICE_MS = 4000;
/** The app has mostly looked for the next episode before the end. */
const ANSWER_MS = 3000;

/** Decides what follows when a film or an episode is over. */
export class PlaybackEnd {
  /** Asked again, the app would search behind a black page. */
  private isLast = false;
  /** The next episode is looked for although nobody announced or wanted one: without it there is nothing to tell. */
  private isUnexpected = false;

  constructor(
    private readonly session: TvSession,
    private readonly player: PlayerScaffoldState,
  ) {}

  begin(): void {
    this.isLast = false;
    this.session.timers.cancel('notice');
    this.session.show({ notice: undefined });
  }

  /** The app has no such episode: the present one goes on, if any of it is left. */
  foundNothing(direction: 1 | -1): void {
    const { session, player } = this;
    if (direction > 0) {
      this.isLast = true;
      player.upNext.dismissUpNext();
    }
    if (this.isUnexpected) {
      this.closeAtEnd();
      return;
    }
    session.show({ notice: session.order.words['episodeUnavailable'] });
    session.timers.start('notice', NOTICE_MS, () => {
      session.show({ notice: undefined });
      if (player.engine.state.completed) this.handleEnd();
    });
  }

  handleEnd(): void {
    const { session, player } = this;
    const { request, view, episodes, upNext, controls, isSeen } = player;
    // These lead on by themselves, or wait for the viewer.
    const isUndecided =
      episodes.isNavigating ||
      session.timers.has('notice') ||
      view.upNext?.mode === 'stillWatching';
    if (request.isLive || view.failure || isUndecided) return;
    if (!isEpisodePlayback(request)) {
      session.finish(isSeen ? 'completed' : 'userClosed');
    } else if (this.isLast) {
      session.finish('userClosed');
    } else if (isSeen && upNext.mayAutoplay) {
      void this.goOn();
    } else {
      upNext.dismissUpNext();
      // The remote would lead to what lies below the question.
      controls.hideControls();
      // In place of a notice the same episode is tried again.
      if (session.view.announcedEpisode || !isSeen) session.show({ hasEnded: true });
      else void this.offerNext();
    }
  }

  private async goOn(): Promise<void> {
    this.isUnexpected = !this.session.view.announcedEpisode;
    await this.player.episodes.playNextEpisode({ automatic: true });
    this.isUnexpected = false;
  }

  /** Asks the viewer whether to go on, unless the app knows that nothing follows. */
  private async offerNext(): Promise<void> {
    const { session, player } = this;
    const { opening } = player.engine;
    const answer = limitWait(player.inputs.startTimer, ANSWER_MS, session.findEpisode(1));
    const mayFollow = await answer.then(Boolean, () => true);
    if (!player.isCurrent(opening)) return;
    this.isLast = !mayFollow;
    if (this.isLast) this.closeAtEnd();
    else if (player.engine.state.completed) session.show({ hasEnded: true });
  }

  /** The viewer may have gone back meanwhile. */
  private closeAtEnd(): void {
    if (this.player.engine.state.completed) this.session.finish('userClosed');
  }
}
