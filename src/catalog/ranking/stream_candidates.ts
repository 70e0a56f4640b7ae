import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { candidateRankingProvider, rankStreamCandidates } from './rank_stream_candidates.ts';

/** The other ways to play what is playing now: what "Try another source" offers, and what plays when it fails. */
export class StreamCandidatesNotifier extends Notifier<readonly StreamCandidate[]> {
  private playing: StreamCandidate | undefined;
  /** With what plays, the likeliest first. */
  private ranked: readonly StreamCandidate[] = [];

  build(): readonly StreamCandidate[] {
    return [];
  }

  set(candidates: readonly StreamCandidate[], playing?: StreamCandidate): void {
    this.playing = playing;
    this.ranked = playing ? [playing, ...candidates] : candidates;
    this.state = candidates;
  }

  /** People chose one of these by hand: whatever takes its place should be the same version. */
  choose(candidates: readonly StreamCandidate[], chosen: StreamCandidate): void {
    const { id, sourceId, seriesId, country } = chosen;
    const version = StreamCandidate.version(chosen);
    const ranking = this.ref.read(candidateRankingProvider);
    const likeIt = { id, sourceId, seriesId, country, version };
    const ranked = rankStreamCandidates(candidates, ranking, likeIt).candidates;
    this.set(
      ranked.filter((other) => other.id !== id),
      chosen,
    );
  }

  /** The stream before it is offered again: people may want that one back. */
  changeTo(request: PlaybackRequest): void {
    const key = PlaybackRequest.sessionKey(request);
    const next = this.state.find((other) => PlaybackRequest.sessionKey(other) === key);
    if (!next) return;
    if (request.isChosen) {
      this.choose(this.playing ? [...this.state, this.playing] : this.state, next);
      return;
    }
    // The order stays, or a way back through all of them would leave the least likely one on top.
    this.playing = next;
    this.state = this.ranked.filter((other) => other !== next);
  }

  /** For a player that keeps the list by itself. */
  withPlaying(): readonly StreamCandidate[] {
    return this.playing ? [this.playing, ...this.state] : this.state;
  }

  clear(): void {
    this.set([]);
  }
}

export const streamCandidatesProvider = notifierProvider(StreamCandidatesNotifier);
