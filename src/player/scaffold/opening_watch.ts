/*
 * Timers bound each phase of an opening. After begin, silence may last 30 s; the first sign of
 * media lifts that limit and gives a film 45 s to start playing. Once playback starts, both limits
 * go, and 3 s later the tracks tell whether there is only sound. An engine that was distrusted
 * before begin also has 10 s to answer. A limit that runs out reports to the player's failures,
 * which decide what follows.
 */
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

const OPEN_LIMIT_MS = 30_000;
const NEVER_PLAYED_MS = 45_000;
const ENGINE_LIMIT_MS = 10_000;
const AUDIO_ONLY_MS = 3000;

/** Sees to it that an opening ends: in a picture, or in an error that says what is missing. */
export class OpeningWatch {
  /** A length or a picture is known, or it plays: a radio channel may have neither. */
  isMediaKnown = false;
  hasStarted = false;
  private isReopenPending = false;
  private hasHungBefore = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    const { timers } = this.player;
    this.isMediaKnown = false;
    this.hasStarted = false;
    timers.cancel('never played');
    timers.cancel('audio only');
    timers.start('open', OPEN_LIMIT_MS, () => void this.onSilence());
    if (this.isReopenPending) this.watchEngine();
  }

  /** The next opening may meet an engine that the last one has brought down. */
  distrustEngine(): void {
    this.isReopenPending = true;
  }

  engineAnswered(): void {
    this.isReopenPending = false;
    // An answer also clears the memory of an earlier hang, so a later one counts as the first
    // again.
    this.hasHungBefore = false;
    this.player.timers.cancel('engine');
  }

  /** In an error, or in a picture. */
  end(): void {
    this.engineAnswered();
    this.player.timers.cancel('open');
    this.player.timers.cancel('never played');
  }

  mediaKnown(): void {
    const { player } = this;
    if (!this.isMediaKnown) {
      this.isMediaKnown = true;
      player.timers.cancel('open');
      player.liveRestarts.armStallWatchdog();
    }
    // Called again while the timer runs, this must not start it anew, or frequent reports would
    // put the deadline off for good.
    if (player.request.isLive || this.hasStarted || player.timers.has('never played')) return;
    this.armNeverPlayedWatchdog();
  }

  playbackStarted(): void {
    if (this.hasStarted) return;
    const { player } = this;
    this.hasStarted = true;
    // hasStarted is already set, so this lifts the silence limit and arms the stall watchdog
    // without starting the never-played timer.
    this.mediaKnown();
    this.end();
    player.timers.start('audio only', AUDIO_ONLY_MS, () => this.labelAudioOnly());
    player.failures.playbackStarted();
    player.progress.updateReallyPlaying();
    player.tracks.onTracksChanged();
  }

  private async onSilence(): Promise<void> {
    const { player } = this;
    if (player.view.failure) return;
    console.log('[Orvy][playerScaffold] open produced nothing for 30s — treating as unreachable');
    const { opening } = player.engine;
    const isHanging = await player.askEngine('pause').then(
      () => false,
      () => true,
    );
    // The question to the engine takes time, and another opening may have begun meanwhile; its
    // engine must not be restarted nor its playback failed for the old silence.
    if (!player.isCurrent(opening)) return;
    if (isHanging) player.restartEngine();
    player.failures.handlePlaybackError(
      'Stream open timed out after 30s (no data from the origin)',
    );
  }

  private armNeverPlayedWatchdog(): void {
    this.player.timers.start('never played', NEVER_PLAYED_MS, () => this.onNeverPlayed());
  }

  private onNeverPlayed(): void {
    const { engine, failures, view } = this.player;
    if (view.failure) return;
    // What is paused isn't late.
    if (engine.isPaused) {
      this.armNeverPlayedWatchdog();
      return;
    }
    console.log('[Orvy][playerScaffold] media opened but never played in 45s');
    failures.handlePlaybackError(
      'Playback never started: the media opened but produced no frame in 45s',
    );
  }

  private watchEngine(): void {
    this.player.timers.start('engine', ENGINE_LIMIT_MS, () => {
      const { failures } = this.player;
      console.log(
        '[Orvy][playerScaffold] open never came back after 10s — mpv core is unresponsive',
      );
      this.player.restartEngine();
      // The first hang fails only this candidate. A second one, with no answer from the engine in
      // between, shows the failure at once.
      if (this.hasHungBefore) failures.showFailure();
      else failures.failCandidate();
      this.hasHungBefore = true;
    });
  }

  private labelAudioOnly(): void {
    const { engine, view } = this.player;
    const { video, audio } = engine.state.tracks;
    // Without a sound track either, nothing is known about the media yet, so it gets no label.
    if (view.failure || video.length > 0 || audio.length === 0) return;
    console.log('[Orvy][playerScaffold] media advertises no video track — labelling audio-only');
    this.player.show({ isAudioOnly: true });
  }
}
