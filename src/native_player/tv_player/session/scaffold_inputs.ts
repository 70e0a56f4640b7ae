import type { PlayerInputs } from '../../../player/scaffold/player_inputs.ts';
import type { TvSession } from './tv_session.ts';

/** What the player reports goes to the app. */
export function reportsTo(session: TvSession) {
  const nothing = (): void => undefined;
  return {
    showMessage: () => session.episodeNotFound(),
    onExit: () => session.finish('userClosed'),
    onHeartbeat: async () => session.beat(),
    // The session tells the place itself, more often.
    onProgress: nothing,
    onPaused: () => session.pause(),
    onPlayingChanged: (isPlaying) => session.changePlaying(isPlaying),
    onFailure: (request, kind) => session.fail(request, kind),
    onBackgroundChanged: nothing,
    onVideoFitChanged: nothing,
    onRequestChanged: async (request) => session.changeRequest(request),
    onCompleted: () => session.handleEnd(),
    onRest: (reason) => session.rest(reason),
    onLiveChannelSwitched: nothing,
  } satisfies Partial<PlayerInputs>;
}

/** The app finds an episode only when it is to play. */
export function episodeAnswers(session: TvSession) {
  return {
    findsEpisodesLate: true,
    onNextEpisode: () => session.findEpisode(1),
    onPreviousEpisode: () => session.findEpisode(-1),
    async onEpisodePicker() {
      session.finish('episodePicker');
      return undefined;
    },
  } satisfies Partial<PlayerInputs>;
}
