import type { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import { classifyPlaybackError } from './classify_playback_error.ts';
import { fetchHttpStatus } from './fetch_http_status.ts';

/** Tells the page once why a title did not play, after the server was asked if need be. */
export class FailureReport {
  private isClosed = false;
  /** Grows with each title and try; older answers no longer count. */
  private generation = 0;
  private readonly probes = new Map<string, Promise<void>>();
  private readonly statuses = new Map<string, number>();
  private latestKind: PlaybackFailureKind = 'unknown';

  constructor(
    private readonly player: PlayerScaffoldState,
    private readonly onKindFound: (kind: PlaybackFailureKind) => void,
  ) {}

  /** With which status the server refused the address, if it was asked. */
  statusOf({ url }: PlaybackRequest): number | undefined {
    return this.statuses.get(url.toString());
  }

  /** Finds out why an address can't be opened: once for each address. */
  startHttpProbe(request: PlaybackRequest): void {
    const url = request.url.toString();
    if (!this.probes.has(url)) this.probes.set(url, this.probe(request, this.generation));
  }

  async send(kind: PlaybackFailureKind): Promise<void> {
    if (this.isClosed) return;
    this.isClosed = true;
    this.latestKind = kind;
    const { generation, player } = this;
    const { request } = player;
    await Promise.all(this.probes.values());
    const isLatest = generation === this.generation;
    if (player.isMounted) player.inputs.onFailure(request, isLatest ? this.latestKind : kind);
  }

  /** What has played once did not fail to play. */
  close(): void {
    this.isClosed = true;
  }

  reopen(): void {
    this.generation++;
    this.isClosed = false;
    this.probes.clear();
    this.statuses.clear();
  }

  private async probe(request: PlaybackRequest, generation: number): Promise<void> {
    const { player } = this;
    const url = request.url.toString();
    const status = await fetchHttpStatus(player.inputs.host.http, url, request.headers);
    if (status === undefined || !player.isMounted || generation !== this.generation) return;
    this.statuses.set(url, status);
    if (url !== player.request.url.toString()) return;
    this.latestKind = classifyPlaybackError(`HTTP error ${status}`);
    this.onKindFound(this.latestKind);
  }
}
