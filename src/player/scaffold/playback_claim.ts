import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** Asks the page whether what plays now may play here: another device may be playing. */
export class PlaybackClaim {
  /** Nothing may be opened before the page was asked again. */
  isRefused = false;
  private asked = 0;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** Something else plays. To the page, another channel of the same source is no other playback. */
  moveOn({ sourceId }: PlaybackRequest): void {
    const { inputs, request } = this.player;
    if (request.isLive && request.sourceId === sourceId && !this.isRefused) {
      inputs.onLiveChannelSwitched(request);
    } else void this.ask();
  }

  /** A refusal ends the playback. False also when something else was claimed meanwhile. */
  async ask(): Promise<boolean> {
    const { player } = this;
    const number = ++this.asked;
    const isAllowed = await player.inputs.onRequestChanged(player.request).then(
      () => true,
      () => false,
    );
    if (!player.isMounted || number !== this.asked) return false;
    this.isRefused = !isAllowed;
    if (!isAllowed) player.failures.refuse();
    return isAllowed;
  }
}
