import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

/** After standby, in which timers stand still, nobody is to read of an old programme for long. */
const REFRESH_EVERY_MS = 5000;
const FLASH_MS = 4000;

/** What is shown of the present channel and its programme. */
export class LiveOsd {
  constructor(private readonly player: PlayerScaffoldState) {}

  start(): void {
    const { player } = this;
    player.timers.cancel('osd');
    if (!player.request.isLive) {
      player.show({ liveOsdInfo: undefined });
      return;
    }
    player.timers.start('osd', REFRESH_EVERY_MS, () => this.start());
    reportFailureUnawaited(this.refreshLiveOsd(), 'live_osd_refresh');
  }

  /** Names the new channel for a moment. */
  flashLiveOsd(): void {
    const { player } = this;
    if (!player.request.isLive) return;
    player.show({ isChannelFlashing: true });
    player.timers.start('flash', FLASH_MS, () => player.show({ isChannelFlashing: false }));
  }

  /** What is known stays when nothing can be learned. */
  private async refreshLiveOsd(): Promise<void> {
    const { player } = this;
    const { request } = player;
    const liveOsdInfo = await player.inputs.liveOsdInfo?.(request);
    if (request === player.request) player.show({ liveOsdInfo });
  }
}
