import { provider } from '../../platform/providers/providers.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';

const MAX_EPISODES = 16;

/** The other streams of episodes that were prepared, by the id of the stream that was chosen for each. */
export class EpisodeCandidateCache {
  private readonly others = new Map<string, readonly StreamCandidate[]>();

  keep(chosenId: string, others: readonly StreamCandidate[]): void {
    this.others.set(chosenId, others);
    const [oldest] = this.others.keys();
    if (this.others.size > MAX_EPISODES && oldest !== undefined) this.others.delete(oldest);
  }

  peek(chosenId: string): readonly StreamCandidate[] {
    return this.others.get(chosenId) ?? [];
  }

  /** For the episode that begins to play; they are given out once. */
  take(chosenId: string): readonly StreamCandidate[] | undefined {
    const others = this.others.get(chosenId);
    this.others.delete(chosenId);
    return others;
  }

  clear(): void {
    this.others.clear();
  }
}

export const episodeCandidateCacheProvider = provider(() => new EpisodeCandidateCache());
