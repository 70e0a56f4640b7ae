/*
 * Watches a playback for three signs of a failing hardware decoder: severe log lines, lost
 * pictures and a position that stands still. Each sign leads to the same question to the engine
 * about its present decoder, and the answer decides between software decoding, another remedy and
 * a restart of the engine. The count of lines and the progress are renewed by begin(), while the
 * fallback is remembered beyond it.
 */
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { MediaLogLine } from '../../../platform/host/media.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { DecodeProgress, LOOK_EVERY_MS } from './decode_progress.ts';
import { httpStatusIn, isSevereDecoderLine } from './decoder_log.ts';

const FRAME_DROPS_AFTER_MS = 4000;
const MAX_FRAME_DROPS = 10;
const MAX_SEVERE_LINES = 2;
/** With less loaded than this the engine waits for data, which is no fault of the decoder. */
const LOADED_AHEAD_MS = 5000;

/** Changes to software when the hardware decoder fails: once for the whole life of the player. */
export class DecoderWatch {
  hasFallenBack = false;
  private severeLines = 0;
  private progress = new DecodeProgress();

  constructor(private readonly player: PlayerScaffoldState) {}

  get usesSoftware(): boolean {
    return this.hasFallenBack || this.player.inputs.decoder === 'software';
  }

  /**
   * A frame drop check that is still pending would judge the opening before, so it is cancelled
   * here and comes back only with watchFrameDrops().
   */
  begin(): void {
    this.severeLines = 0;
    this.progress = new DecodeProgress();
    this.player.timers.cancel('frame drops');
    this.checkLater();
  }

  watchFrameDrops(): void {
    this.player.timers.start(
      'frame drops',
      FRAME_DROPS_AFTER_MS,
      () => void this.checkFrameDrops(),
    );
  }

  watchDecoderLog(line: MediaLogLine): void {
    const status = httpStatusIn(line);
    if (status !== undefined) this.player.failures.heardHttpStatus(status);
    if (!isSevereDecoderLine(line)) return;
    this.severeLines++;
    // With a limit of 2 the third line is the first to act. Later lines ask the engine again, but
    // fallBackToSoftwareDecoding() acts on its first call alone.
    if (this.severeLines > MAX_SEVERE_LINES) {
      void this.fallBackFromHardware(`${MAX_SEVERE_LINES + 1} severe decoder log lines`);
    }
  }

  /** The film goes on at its place. */
  fallBackToSoftwareDecoding(reason: string): void {
    if (this.hasFallenBack) return;
    // Set before openPlayback(), so that usesSoftware is already true while the new opening is
    // prepared.
    this.hasFallenBack = true;
    console.log(`[Orvy][playerScaffold] falling back to software decoding (${reason})`);
    this.player.openingWatch.distrustEngine();
    reportFailureUnawaited(
      this.player.openPlayback({ staysPaused: true }),
      'player_software_decode_fallback',
    );
  }

  private checkLater(): void {
    this.player.timers.start('decoding', LOOK_EVERY_MS, () => {
      // The next look is set before this one is taken, so neither an early return nor a slow
      // answer ends the chain.
      this.checkLater();
      void this.checkDecodeProgress();
    });
  }

  private async checkDecodeProgress(): Promise<void> {
    const { player, progress } = this;
    const { state } = player.engine;
    if (player.view.failure) return;
    // While the engine buffers it may want more than 5 seconds: with 8 gathered seconds, 6 loaded
    // ones still count as waiting.
    const loadedAheadMs = Math.max(LOADED_AHEAD_MS, 1000 * player.waits.gatheredSeconds);
    const isWaiting = state.buffering && state.buffered - state.position < loadedAheadMs;
    if (!player.openingWatch.isMediaKnown || !state.playing || isWaiting) {
      progress.rest();
      return;
    }
    if (progress.advance(state.position, player.now)) return;
    const limit = progress.stalledFor(player.now);
    if (limit === undefined) return;
    // Counting begins anew, or each look after this one would ask the engine again.
    progress.rest();
    await this.fallBackFromHardware(`no decode progress for ${limit / 1000}s`, () => {
      // The engine waits for a sound that has ended, or is another one since.
      if (player.request.isLive) player.liveRestarts.onLiveStreamEnded();
    });
  }

  private async checkFrameDrops(): Promise<void> {
    const { player } = this;
    // A failed or empty answer counts as 0, so a missing count never speaks against the decoder.
    const count = Number((await player.askEngine('decoder-frame-drop-count').catch(() => 0)) ?? 0);
    if (count > MAX_FRAME_DROPS && player.engine.state.playing) {
      await this.fallBackFromHardware(`frame drops: ${count}`);
    }
  }

  /** Where the engine decodes in software already, nothing would be better afterwards. */
  private async fallBackFromHardware(reason: string, otherwise?: () => void): Promise<void> {
    const { player } = this;
    // Kept before the wait: an answer that comes after another opening has begun says nothing
    // about that one and is dropped.
    const { opening } = player.engine;
    try {
      const decoder = (await player.askEngine('hwdec-current')) ?? 'no';
      if (!player.isCurrent(opening)) return;
      if (decoder === 'no') otherwise?.();
      else this.fallBackToSoftwareDecoding(reason);
    } catch {
      if (!player.isCurrent(opening)) return;
      player.restartEngine();
      player.failures.handlePlaybackError('The media engine no longer answers');
    }
  }
}
