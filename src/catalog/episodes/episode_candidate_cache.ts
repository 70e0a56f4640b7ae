import { provider } from '../../platform/providers/providers.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';

const MAX_EPISODES = 16;

/** What an episode was prepared to play from. Addons give the streams of all episodes the same ids. */
type ChosenStream = Pick<PlaybackRequest, 'sourceId' | 'url'>;

/** The other streams of episodes that were prepared, by the stream that was chosen for each. */
export class EpisodeCandidateCache {
  private readonly others = new Map<string, readonly StreamCandidate[]>();

  keep(chosen: ChosenStream, others: readonly StreamCandidate[]): void {
    this.others.set(PlaybackRequest.sessionKey(chosen), others);
    const [oldest] = this.others.keys();
    if (this.others.size > MAX_EPISODES && oldest !== undefined) this.others.delete(oldest);
  }

  peek(chosen: ChosenStream): readonly StreamCandidate[] {
    return this.others.get(PlaybackRequest.sessionKey(chosen)) ?? [];
  }

  /** For the episode that begins to play; they are given out once. */
  take(chosen: ChosenStream): readonly StreamCandidate[] | undefined {
    const key = PlaybackRequest.sessionKey(chosen);
    const others = this.others.get(key);
    this.others.delete(key);
    return others;
  }

  clear(): void {
    this.others.clear();
  }
}

export const episodeCandidateCacheProvider = provider(() => new EpisodeCandidateCache());
