/*
 * Listens to the engine and passes each kind of news to the parts of the player that act on it, in
 * a fixed order within each listener. Films and channels part ways here: films keep a last
 * position and report pauses and their end, while channels are watched for drift and stalls.
 */
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** Tells the parts of a player what they need of the engine's news. The answer ends it. */
export function followEngine(player: PlayerScaffoldState): () => void {
  const {
    engine,
    controls,
    decoding,
    failures,
    liveRestarts,
    liveDrift,
    openingWatch,
    progress,
    silence,
    waits,
  } = player;
  // Asked at each event and not once, so that a request replaced meanwhile counts.
  const isLive = (): boolean => player.request.isLive;
  const ends = [
    engine.listen('log', (line) => {
      decoding.watchDecoderLog(line);
      silence.heard(line);
    }),
    engine.listen('failure', (failure) => failures.handleEngineFailure(failure)),
    engine.listen('hindered', (hindrance) => failures.handleHindrance(hindrance)),
    engine.listen('tracks', () => player.tracks.onTracksChanged()),
    engine.listen('duration', (duration) => {
      // A length of 0 is no sign that the medium is known, yet freshStart is told of it.
      if (duration > 0) openingWatch.mediaKnown();
      player.freshStart.followLength(duration);
    }),
    engine.listen('video', (video) => video && openingWatch.mediaKnown()),
    engine.listen('position', (position) => {
      // Each opening begins by telling 0. Some films begin a little before that, and a channel gets there when its
      // clock begins anew.
      if (isLive() ? position === 0 : position <= 0) return;
      openingWatch.playbackStarted();
      failures.follow(position);
      player.freshStart.follow(position);
      // While freshStart keeps the place, what plays now must not overwrite the last position.
      if (!isLive() && !player.freshStart.keepsPlace) player.lastPosition = position;
      void failures.dismissErrorCardOnResume(position);
      progress.emitProgress();
      if (isLive()) liveDrift.observe(position);
      else player.upNext.updateUpNext(position);
    }),
    engine.listen('buffered', (loaded) => {
      // More of the film has come: an earlier time-out in the log no longer counts, and the
      // patience begins anew.
      silence.begin();
      waits.followLoading(loaded);
    }),
    engine.listen('seeking', (isSeeking) => isSeeking && waits.begin()),
    engine.listen('playing', (isPlaying) => {
      silence.arm();
      progress.updateReallyPlaying();
      if (isLive()) liveDrift.updateStall();
      else if (!isPlaying) progress.reportPause();
    }),
    engine.listen('buffering', (isBuffering) => {
      silence.arm();
      progress.updateReallyPlaying();
      liveRestarts.armStallWatchdog();
      if (!isBuffering && !engine.failure && player.view.isOpening) {
        player.show({ isOpening: false, isReconnecting: false });
        controls.revealControls();
      }
      // Waiting during a seek is no sign of a slow line, so it isn't counted as a wait.
      if (!isBuffering) player.tracks.onTracksChanged();
      else if (!engine.state.seeking) waits.waitBegan();
      liveDrift.updateStall();
    }),
    engine.listen('completed', (isCompleted) => {
      controls.followNeeds();
      if (!isCompleted) return;
      if (isLive()) {
        liveRestarts.onLiveStreamEnded();
        return;
      }
      if (player.freshStart.replacesEnd()) return;
      // Whoever fell asleep leaves the player hours later, or never.
      progress.reportProgress();
      // The length stands in for the position, which may have been told last a little before the
      // end.
      player.upNext.updateUpNext(engine.state.duration);
      player.inputs.onCompleted?.();
      player.claim.giveBackAtEnd();
    }),
  ];
  return () => ends.forEach((end) => end());
}
