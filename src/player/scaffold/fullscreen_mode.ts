import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isTabletSize } from '../../orvy_design/layout/view_size.ts';
import type { WindowEvent } from '../../platform/host/window.ts';
import { preferOrientations } from '../../platform/orientation/prefer_orientations.ts';
import { exitFullscreenOrientations } from '../layout/player_orientations.ts';
import { prepareSystemUiForPlayback } from '../layout/prepare_system_ui.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

const FORCED_PORTRAIT_MS = 700;

/** Full screen on a phone or desktop; a TV has nothing else. */
export class FullscreenMode {
  /** Whoever puts the window into full screen takes it out again. */
  private isOurs = false;
  private isPortraitForced = false;
  private ends: readonly (() => void)[] = [];

  constructor(private readonly player: PlayerScaffoldState) {}

  /** A channel on a phone or tablet has its list beside the picture until it is enlarged. */
  get hasDockedLivePanel(): boolean {
    const { inputs, request } = this.player;
    const hasList = inputs.dockedLivePanelBuilder !== undefined;
    return hasList && inputs.surface === 'mobile' && request.isLive;
  }

  start(): void {
    const { host, surface, viewSize, exitFullscreenRequests } = this.player.inputs;
    if (surface === 'tv') return;
    const leave = (): void =>
      this.run(this.exitFullscreen({ holdPortrait: !isTabletSize(viewSize()) }));
    this.ends = [exitFullscreenRequests?.(leave) ?? (() => undefined)];
    if (surface === 'mobile') {
      if (!this.hasDockedLivePanel) this.run(this.enterFullscreen());
      return;
    }
    this.ends = [...this.ends, host.listen('window', (event) => this.followWindow(event))];
    this.run(host.window.isFullScreen().then((isFullscreen) => this.player.show({ isFullscreen })));
  }

  toggleFullscreen(): void {
    const { view, inputs } = this.player;
    if (view.isFullscreen) {
      this.run(this.exitFullscreen());
      return;
    }
    inputs.liveFullscreenFlagSetter?.(true);
    this.run(this.enterFullscreen());
  }

  /** The device's own bars stay beside a list of channels, and go when the picture is alone. */
  setDocked(isDocked: boolean): void {
    const { host, liveFullscreenFlagSetter } = this.player.inputs;
    this.isOurs = !isDocked;
    reportFailureUnawaited(host.window.setFullScreen(!isDocked), 'docked_layout_system_chrome');
    liveFullscreenFlagSetter?.(!isDocked);
  }

  /** The viewer may turn the phone again: after a moment, or once it is held upright. */
  releaseForcedPortrait(): void {
    if (!this.isPortraitForced) return;
    this.isPortraitForced = false;
    this.player.timers.cancel('portrait');
    this.run(preferOrientations());
  }

  leaveForGood(): void {
    for (const end of this.ends) end();
    this.releaseForcedPortrait();
    if (this.isOurs) this.run(this.restoreWindow());
  }

  private async enterFullscreen(): Promise<void> {
    const { player } = this;
    const { host, surface, viewSize } = player.inputs;
    this.isOurs = true;
    if (surface === 'mobile') {
      await prepareSystemUiForPlayback(host, surface, viewSize);
      player.show({ isFullscreen: true });
    } else {
      await host.window.setFullScreen(true);
    }
  }

  private async exitFullscreen({ holdPortrait = false } = {}): Promise<void> {
    const { player } = this;
    if (holdPortrait && this.hasDockedLivePanel) {
      this.isPortraitForced = true;
      player.timers.start('portrait', FORCED_PORTRAIT_MS, () => this.releaseForcedPortrait());
    }
    player.inputs.liveFullscreenFlagSetter?.(false);
    player.show({ isFullscreen: false });
    await this.restoreWindow();
  }

  private async restoreWindow(): Promise<void> {
    const { host, surface, viewSize } = this.player.inputs;
    this.isOurs = false;
    if (surface === 'mobile') {
      const free = exitFullscreenOrientations(viewSize(), this.hasDockedLivePanel);
      await preferOrientations(this.isPortraitForced ? ['portraitUp'] : free);
    }
    await host.window.setFullScreen(false);
  }

  private followWindow(event: WindowEvent): void {
    if (event === 'enterFullScreen') this.player.show({ isFullscreen: true });
    if (event === 'leaveFullScreen') this.player.show({ isFullscreen: false });
  }

  private run(change: Promise<void>): void {
    reportFailureUnawaited(change, 'player_fullscreen');
  }
}
