import { isWithin } from '../../core/environment/clock.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { saysNoName, saysNoRoute } from './classify_playback_error.ts';

const PATIENCE_MS = 25_000;
/** Tries follow each other much faster, unless the device slept in between. */
const SLEPT_MS = 60_000;

/** Without a network no other source would answer either, so the player waits for it. */
export class NetworkWait {
  private since = 0;
  private lastTry = -Infinity;
  private hostSeesNetwork = true;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** It has lasted as long as anybody would wait. */
  get isOver(): boolean {
    return this.isOn && !isWithin(PATIENCE_MS, this.since, this.player.now);
  }

  /** What plays has a network. A host that sees none of its kind, such as a modem's, won't see it go either. */
  async playbackStarted(): Promise<void> {
    this.hostSeesNetwork = await this.isConnected();
  }

  goOn(): void {
    const { now } = this.player;
    if (!this.isOn) this.since = now;
    this.lastTry = now;
  }

  end(): void {
    this.lastTry = -Infinity;
  }

  /** Whether an opening failed for want of a network, and not because its server is gone. */
  async isNeeded(reason: string): Promise<boolean> {
    if (saysNoName(reason)) return true;
    // The engine tells its last try: that was an IPv6 address, maybe, and this device has no IPv6.
    return saysNoRoute(reason) && this.hostSeesNetwork && !(await this.isConnected());
  }

  private get isOn(): boolean {
    return isWithin(SLEPT_MS, this.lastTry, this.player.now);
  }

  private async isConnected(): Promise<boolean> {
    const { device } = this.player.inputs.host;
    const networks = await device.networks().catch(() => undefined);
    // What has played had a network.
    return networks?.some(leadsOut) ?? true;
  }
}

/** A VPN stays when the network beneath it goes. */
function leadsOut(kind: NetworkKind): boolean {
  return kind !== 'none' && kind !== 'vpn';
}
