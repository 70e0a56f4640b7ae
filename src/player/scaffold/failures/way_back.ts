import type { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';
import type { PlayerView } from '../player_view.ts';

interface Leaving {
  readonly isOutOfReach: boolean;
  /** How its server has turned the stream down, if it has answered. */
  readonly refusal: PlaybackFailureKind | undefined;
}

interface LeftStream {
  readonly request: PlaybackRequest;
  readonly hasPlayed: boolean;
  readonly place: number;
  readonly rewinds: number;
  readonly chosenTracks: PlayerView['chosenTracks'];
}

/** Leads back to the stream that the player has left by itself: the others may have another language. */
export class WayBack {
  private left: LeftStream | undefined;
  private readonly refused = new Map<PlaybackFailureKind, LeftStream>();
  private readonly played = new Set<string>();

  constructor(private readonly player: PlayerScaffoldState) {}

  /** The present stream, now or before it failed. */
  get hasPlayed(): boolean {
    return this.played.has(PlaybackRequest.sessionKey(this.player.request));
  }

  playbackStarted(): void {
    this.played.add(PlaybackRequest.sessionKey(this.player.request));
  }

  /** Only the first one counts: the viewer has chosen none of the others. */
  leave({ isOutOfReach, refusal }: Leaving): void {
    const { hasPlayed } = this;
    const { place, request, transport, view } = this.player;
    // A channel is looked up anew.
    if (request.isLive) return;
    const rewinds = transport.rewind.count;
    const left = { request, hasPlayed, place, rewinds, chosenTracks: view.chosenTracks };
    if (hasPlayed || isOutOfReach) this.left ??= left;
    if (refusal && !this.refused.has(refusal)) this.refused.set(refusal, left);
  }

  forget(): void {
    this.left = undefined;
    this.refused.clear();
  }

  /** The first one that was turned down like the last one: an account that is busy refuses all its streams. */
  findRefused(refusal: PlaybackFailureKind): LeftStream | undefined {
    return this.refused.get(refusal);
  }

  /** A server that has refused the stream by now is no reason to go back, unless it has played. */
  find(isRefused: (request: PlaybackRequest) => boolean): LeftStream | undefined {
    const { left } = this;
    return left && (left.hasPlayed || !isRefused(left.request)) ? left : undefined;
  }

  async take(
    { request, place, rewinds, chosenTracks }: LeftStream,
    { staysPaused = false } = {},
  ): Promise<void> {
    const { player } = this;
    // Another source may have begun the film anew, which nobody wanted.
    const isRewound = player.transport.rewind.count > rewinds;
    const resumePosition = isRewound ? player.place : Math.max(place, player.place);
    player.progress.reportProgress();
    await player.playInstead(
      { ...PlaybackRequest.triedAgain(request), resumePosition },
      { chosenTracks },
      { staysPaused },
    );
  }
}
