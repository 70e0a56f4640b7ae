import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isTabletSize } from '../../orvy_design/layout/view_size.ts';
import type { WindowEvent } from '../../platform/host/window.ts';
import { preferOrientations } from '../../platform/orientation/prefer_orientations.ts';
import { tabFullscreen } from '../../platform/screen/tab_fullscreen.ts';
import { exitFullscreenOrientations } from './player_orientations.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';
import { prepareSystemUiForPlayback } from './prepare_system_ui.ts';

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
    this.ends = [
      exitFullscreenRequests?.(leave) ?? (() => undefined),
      tabFullscreen.listen((isFullscreen) => this.tell(isFullscreen)),
    ];
    if (surface === 'mobile') {
      if (!this.hasDockedLivePanel) this.run(this.enterFullscreen());
      return;
    }
    this.ends = [...this.ends, host.listen('window', (event) => this.followWindow(event))];
    this.run(host.window.isFullScreen().then((isFullscreen) => this.player.show({ isFullscreen })));
  }

  toggleFullscreen(): void {
    const { isFullscreen } = this.player.view;
    this.run(isFullscreen ? this.exitFullscreen() : this.fillScreen());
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
    const { inputs, view } = this.player;
    for (const end of this.ends) end();
    this.releaseForcedPortrait();
    if (view.isFullscreen) inputs.liveFullscreenFlagSetter?.(false);
    if (this.isOurs) this.run(this.restoreWindow());
  }

  /** Also in a tab of a browser, where the host has no window. */
  private async fillScreen(): Promise<void> {
    await this.enterFullscreen();
    if (!(await this.player.inputs.host.window.isFullScreen())) await tabFullscreen.enter();
  }

  private async enterFullscreen(): Promise<void> {
    const { player } = this;
    const { host, surface, viewSize } = player.inputs;
    this.isOurs = true;
    if (surface === 'mobile') {
      await prepareSystemUiForPlayback(host, surface, viewSize);
      this.tell(true);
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
    this.tell(false);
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
    await tabFullscreen.leave();
  }

  private followWindow(event: WindowEvent): void {
    if (event === 'enterFullScreen') this.tell(true);
    if (event === 'leaveFullScreen') this.tell(false);
  }

  /** The live page shows nothing else then. */
  private tell(isFullscreen: boolean): void {
    this.player.show({ isFullscreen });
    this.player.inputs.liveFullscreenFlagSetter?.(isFullscreen);
  }

  private run(change: Promise<void>): void {
    reportFailureUnawaited(change, 'player_fullscreen');
  }
}
