import { provider } from '../../platform/providers/providers.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { type PlayedStream, PlaybackRequest } from '../playback/playback_request.ts';

const MAX_EPISODES = 16;

interface PreparedStreams {
  readonly chosen: StreamCandidate;
  readonly others: readonly StreamCandidate[];
}

/**
 * The streams of episodes that were prepared, by the address of the one that was chosen for each: addons give those of
 * all episodes the same ids.
 */
export class EpisodeCandidateCache {
  private readonly prepared = new Map<string, PreparedStreams>();

  keep(chosen: StreamCandidate, others: readonly StreamCandidate[]): void {
    this.prepared.set(PlaybackRequest.sessionKey(chosen), { chosen, others });
    const [oldest] = this.prepared.keys();
    if (this.prepared.size > MAX_EPISODES && oldest !== undefined) this.prepared.delete(oldest);
  }

  /** All of them; the chosen one comes first. */
  peek(played: PlayedStream): readonly StreamCandidate[] {
    const prepared = this.prepared.get(PlaybackRequest.sessionKey(played));
    return prepared ? [prepared.chosen, ...prepared.others] : [];
  }

  /** For the episode that begins to play; they are given out once. */
  take(played: PlayedStream): PreparedStreams | undefined {
    const key = PlaybackRequest.sessionKey(played);
    const prepared = this.prepared.get(key);
    this.prepared.delete(key);
    return prepared;
  }

  clear(): void {
    this.prepared.clear();
  }
}

export const episodeCandidateCacheProvider = provider(() => new EpisodeCandidateCache());
