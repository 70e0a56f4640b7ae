import type { StreamCandidate } from './stream_candidate.ts';

/** The ways to play a title, best first. */
export class StreamCandidateList {
  constructor(readonly candidates: readonly StreamCandidate[]) {}

  get recommended(): StreamCandidate | undefined {
    return this.candidates[0];
  }

  get others(): readonly StreamCandidate[] {
    return this.candidates.slice(1);
  }
}
