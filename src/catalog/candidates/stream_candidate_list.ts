import { isSure } from './match_rank.ts';
import type { StreamCandidate } from './stream_candidate.ts';

/** The ways to play a title, best first. */
export class StreamCandidateList {
  constructor(readonly candidates: readonly StreamCandidate[]) {}

  /** What plays unasked; people choose where none is surely the title. */
  get recommended(): StreamCandidate | undefined {
    return this.candidates.slice(0, 1).find(isSure);
  }

  get others(): readonly StreamCandidate[] {
    return this.recommended ? this.candidates.slice(1) : this.candidates;
  }
}
