import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

type FindChannel = (request: PlaybackRequest) => Promise<PlaybackRequest | undefined> | undefined;

/** Leads from one channel to another inside of the player. */
export class ChannelSwitching {
  /** The app looks for a channel, and has changed to it by the time it answers. */
  isAsking = false;
  private isPickerOpen = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  zapAdjacentChannel(direction: 1 | -1): Promise<void> {
    return this.zap((request) => this.player.inputs.adjacentLiveChannel?.(request, direction));
  }

  zapToChannelNumber(number: number): Promise<void> {
    return this.zap((request) => this.player.inputs.liveChannelByNumber?.(request, number));
  }

  async openLivePicker(): Promise<void> {
    const { player } = this;
    const { livePicker } = player.inputs;
    if (!livePicker || !player.request.isLive || this.isPickerOpen) return;
    this.isPickerOpen = true;
    const asked = livePicker(player.request, (request) => this.playPicked(request));
    const picked = await player.controls.keepControlsWhile(asked).finally(() => {
      this.isPickerOpen = false;
    });
    if (picked && player.isMounted) await this.switchToLiveRequest(picked);
  }

  /** One question at a time, or another channel would play than the app names. */
  async ask(find: FindChannel): Promise<PlaybackRequest | undefined> {
    const { request } = this.player;
    if (!request.isLive || this.isAsking) return undefined;
    this.isAsking = true;
    const found = await (find(request) ?? Promise.resolve(undefined)).catch(() => undefined);
    this.isAsking = false;
    return found;
  }

  async switchToLiveRequest(request: PlaybackRequest): Promise<void> {
    const { player } = this;
    player.failures.resetErrorState();
    const opened = player.playInstead(request, { liveOsdInfo: undefined });
    player.controls.revealControls();
    player.liveOsd.flashLiveOsd();
    await opened;
  }

  /** The answer comes when the channel has failed, with no, or when another one plays in its place. */
  private playPicked(request: PlaybackRequest): Promise<boolean> {
    const { player } = this;
    void this.switchToLiveRequest(request);
    return new Promise((resolve) => {
      const follow = (): void => {
        const { view } = player;
        if (view.request === request && !view.failure) return;
        stopListening();
        resolve(!view.failure);
      };
      const stopListening = player.listen(follow);
      follow();
    });
  }

  /** A channel that can't be found changes nothing. */
  private async zap(find: FindChannel): Promise<void> {
    const found = await this.ask(find);
    if (found && this.player.isMounted) await this.switchToLiveRequest(found);
  }
}
