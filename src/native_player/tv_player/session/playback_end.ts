import { isEpisodePlayback } from '../../../catalog/episodes/listed_episode.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import type { TvSession } from './tv_session.ts';

const NOTICE_MS = 4000;

/** Decides what follows when a film or an episode is over. */
export class PlaybackEnd {
  /** Asked again, the app would search behind a black page. */
  private isLast = false;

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
      void episodes.playNextEpisode({ automatic: true });
    } else {
      upNext.dismissUpNext();
      // The remote would lead to what lies below the question.
      controls.hideControls();
      session.show({ hasEnded: true });
    }
  }
}
