import type { ReachableSource } from '../../sources/store/active_sources.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import {
  type CandidateRanking,
  compareTexts,
  compareWithinSource,
  matchRank,
} from '../ranking/compare_candidates.ts';
import type { SourceCandidates, TitleStreamCandidates } from './title_stream_candidates.ts';

/** Gathers what is found of a title and publishes it whenever a source has answered. */
export class SearchProgress {
  /** By source id: a later look into the index brings more and takes no source away. */
  private readonly indexed = new Map<string, SourceCandidates>();
  private readonly answers: SourceCandidates[] = [];
  private readonly pending: Set<string>;
  private readonly total: number;
  private hasNews = true;
  private hasEnded = false;

  constructor(
    sources: readonly ReachableSource[],
    private readonly ranking: CandidateRanking,
    private readonly publish: (found: TitleStreamCandidates) => void,
  ) {
    this.pending = new Set(sources.map(({ id }) => id));
    this.total = sources.length;
    this.finish([]);
  }

  /** The index has the title itself, not only others that are called alike. */
  get isSure(): boolean {
    return [...this.indexed.values()].some(({ candidates }) => matchRank(candidates[0]!) < 2);
  }

  /** Shown with the next `finish`. */
  addIndexed(candidates: readonly StreamCandidate[]): void {
    for (const id of new Set(candidates.map(({ sourceId }) => sourceId))) {
      this.indexed.set(id, this.groupOf(candidates.filter(({ sourceId }) => sourceId === id)));
      this.hasNews = true;
    }
  }

  /** What an addon offers, shown with the next `finish`. */
  addAnswer(candidates: readonly StreamCandidate[]): void {
    if (candidates.length > 0) this.answers.push(this.groupOf(candidates));
  }

  /** These sources have told all they have. */
  finish(sources: readonly ReachableSource[]): void {
    for (const { id } of sources) this.hasNews = this.pending.delete(id) || this.hasNews;
    if (!this.hasNews || this.hasEnded) return;
    this.hasNews = false;
    const indexed = [...this.indexed.values()].toSorted((a, b) => this.compareGroups(a, b));
    this.publish({
      groups: [...indexed, ...this.answers],
      totalSources: this.total,
      searchedSources: this.total - this.pending.size,
      pendingSourceIds: [...this.pending],
      complete: this.pending.size === 0,
    });
  }

  /** After a failure the rest would look like all there is. */
  end(): void {
    this.hasEnded = true;
  }

  private groupOf(candidates: readonly StreamCandidate[]): SourceCandidates {
    return {
      sourceName: candidates[0]!.sourceName,
      candidates: candidates.toSorted((a, b) => compareWithinSource(a, b, this.ranking)),
    };
  }

  private compareGroups(a: SourceCandidates, b: SourceCandidates): number {
    return (
      compareWithinSource(a.candidates[0]!, b.candidates[0]!, this.ranking) ||
      compareTexts(a.sourceName.toLowerCase(), b.sourceName.toLowerCase())
    );
  }
}
