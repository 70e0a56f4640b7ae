import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { StreamCandidate } from './stream_candidate.ts';

/** The other ways to play what is playing now: what "Try another source" offers. */
export class StreamCandidatesNotifier extends Notifier<readonly StreamCandidate[]> {
  build(): readonly StreamCandidate[] {
    return [];
  }

  set(candidates: readonly StreamCandidate[]): void {
    this.state = candidates;
  }

  clear(): void {
    this.state = [];
  }
}

export const streamCandidatesProvider = notifierProvider(StreamCandidatesNotifier);
