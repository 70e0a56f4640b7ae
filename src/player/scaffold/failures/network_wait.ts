import { isWithin } from '../../../core/environment/clock.ts';
import { isTimeout } from '../../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../../core/reporting/network_failure.ts';
import { serverOf } from '../../../platform/address/server_of.ts';
import type { NetworkKind } from '../../../platform/host/device.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { saysNoName, saysNoRoute, saysSilence } from './classify_playback_error.ts';

const PATIENCE_MS = 25_000;
/** Tries follow each other much faster, unless the device slept in between. */
const SLEPT_MS = 60_000;

const STEP_MS = 3000;
const LIMITS = { connectMs: STEP_MS, headMs: STEP_MS, chunkMs: STEP_MS };

/** Without a network no other source would answer either, so the player waits for it. */
export class NetworkWait {
  private since = 0;
  private lastTry = -Infinity;
  private hostSeesNetwork = true;
  /** When it was last looked for, which was before the present opening. */
  isMissing = false;
  private hasComeBack = false;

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
    this.isMissing = false;
    this.hasComeBack = false;
  }

  /** Whether an opening failed for want of a network, and not because its server is gone. */
  async isNeeded(reason: string): Promise<boolean> {
    // Once: a server with too much to do now refuses and now says nothing, which would never end.
    const beganWithout = this.isMissing && !this.hasComeBack;
    this.isMissing = await this.isMissingNow(reason);
    if (beganWithout && !this.isMissing) {
      // It came back too late for this opening, but not for the next one.
      this.lastTry = -Infinity;
      this.hasComeBack = true;
    }
    return beganWithout || this.isMissing;
  }

  private async isMissingNow(reason: string): Promise<boolean> {
    // What has never played may be the only one whose name is gone.
    if (saysNoName(reason)) return this.player.failures.hasPlayed || this.isSilentEverywhere();
    if (saysSilence(reason) && !this.player.request.isLive) return this.isSilentEverywhere();
    // The engine tells its last try: that was an IPv6 address, maybe, and this device has no IPv6.
    return saysNoRoute(reason) && this.hostSeesNetwork && !(await this.isConnected());
  }

  /** Whether the other streams of a film would do no better: there is none, or no server of theirs answers. */
  private async isSilentEverywhere(): Promise<boolean> {
    const { failures, inputs, request, sources } = this.player;
    const failedIds = new Set([...failures.failedCandidates, request.candidateId ?? '']);
    const others = (sources.mayAskForNext && inputs.untriedStreams?.(failedIds)) || [];
    const servers = new Set(others.map(serverOf));
    return Promise.any([...servers].map((server) => this.askForAnswer(server))).then(
      () => false,
      () => true,
    );
  }

  private get isOn(): boolean {
    return isWithin(SLEPT_MS, this.lastTry, this.player.now);
  }

  /** Whatever it says, and not for a stream: many accounts have one at a time. */
  private async askForAnswer(url: string): Promise<void> {
    const { http } = this.player.inputs.host;
    const request = { url, limits: LIMITS, maxRedirects: 0, ownConnection: true };
    try {
      const { body } = await http.send(request);
      await body.cancel();
    } catch (error) {
      if (isSilence(error)) throw error;
    }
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

/** A server that hangs up is there, like one with a bad certificate: some panels answer for streams only. */
function isSilence(error: unknown): boolean {
  const hasHungUp = error instanceof Error && 'code' in error && error.code === 'ECONNRESET';
  return !hasHungUp && (isTimeout(error) || isConnectionError(error));
}
