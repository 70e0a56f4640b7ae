import type { ReachableSource } from '../../sources/store/active_sources.ts';
import { isSure, matchRank, readinessRank } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { type PlayedStream, PlaybackRequest } from '../playback/playback_request.ts';
import { isHeardIn } from '../ranking/compare_candidates.ts';
import { failsAgain, type KnownFailures } from '../ranking/known_failures.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

/** Gathers what is found of a title and publishes it whenever a source has answered. */
export class SearchProgress {
  /** By their ids: a later look into the index brings more and takes nothing away. */
  private readonly indexed = new Map<string, StreamCandidate>();
  private answers: readonly StreamCandidate[] = [];
  private readonly pending: Set<string>;
  private readonly total: number;
  private hasNews = true;
  private hasEnded = false;
  private readonly reasonsToWait: (() => boolean)[] = [];

  constructor(
    sources: readonly ReachableSource[],
    private readonly unreadSourceIds: readonly string[],
    private readonly failures: KnownFailures | undefined,
    private readonly publish: (found: TitleStreamCandidates) => void,
    /** By the search before. Each source keeps it until it has answered: people may be pressing Play. */
    private readonly lastFound: readonly StreamCandidate[] = [],
  ) {
    this.pending = new Set(sources.map(({ id }) => id));
    this.total = sources.length;
    this.finish([]);
  }

  /** The index has something that is called alike at least. */
  get hasFound(): boolean {
    return this.indexed.size > 0;
  }

  /** An addon has the title ready: a clip in its place is no answer. */
  get hasAnswers(): boolean {
    return this.answers.some((one) => readinessRank(one) === 0);
  }

  /** By now an addon's service may have fetched this stream. */
  hadToFetch(played: PlayedStream): boolean {
    const key = PlaybackRequest.sessionKey(played);
    return this.answers.some(
      (one) => one.offer?.mustBeFetched && PlaybackRequest.sessionKey(one) === key,
    );
  }

  /** Neither the index nor an addon has anything to watch. */
  get isEmpty(): boolean {
    return !this.hasFound && !this.hasAnswers;
  }

  /** The index has the title itself. */
  get isSure(): boolean {
    return [...this.indexed.values()].some(isSure);
  }

  /** What is surest to be the title is heard in this language, and hasn't failed lately. */
  speaks(language: string | undefined): boolean {
    const candidates = [...this.indexed.values()].filter(
      (one) => isSure(one) && !failsAgain(one, this.failures),
    );
    const surest = Math.min(...candidates.map(matchRank));
    return candidates.some((one) => matchRank(one) === surest && isHeardIn(one, language));
  }

  /** All that is surely the title tells what it's spoken in. */
  get tellsLanguage(): boolean {
    const candidates = [...this.indexed.values()].filter(isSure);
    return candidates.every(({ languageSignal }) => languageSignal !== 'neutral');
  }

  /** What those are called that are heard in this language, but may be another title. */
  unsureNames(language: string | undefined): ReadonlySet<string | undefined> {
    const candidates = [...this.indexed.values()].filter((one) => !isSure(one));
    const heard = candidates.filter((one) => isHeardIn(one, language));
    return new Set(heard.map(({ matchedTitle }) => matchedTitle));
  }

  /** Shown with the next `finish`. */
  addIndexed(candidates: readonly StreamCandidate[]): void {
    for (const candidate of candidates) {
      const known = this.indexed.get(candidate.id);
      // Looks may overtake each other, and not all know the number or all names of the title.
      if (known && isSurerThan(known, candidate)) continue;
      this.indexed.set(candidate.id, candidate);
      this.hasNews ||= known?.confidence !== candidate.confidence;
    }
  }

  /** What an addon offers, shown with the next `finish`. */
  addAnswer(candidates: readonly StreamCandidate[]): void {
    const before = this.lastFound.filter(({ sourceId }) => sourceId === candidates[0]?.sourceId);
    this.answers = [...this.answers, ...withFormerIds(candidates, before)];
  }

  /** An addon that can't be asked just now still has what it had. */
  keepLast({ id }: Pick<ReachableSource, 'id'>): void {
    const before = this.lastFound.filter(({ sourceId }) => sourceId === id);
    this.answers = [...this.answers, ...before];
  }

  /** Shows nothing new meanwhile; the next `finish` after it does. */
  holdBackWhile(condition: () => boolean): void {
    this.reasonsToWait.push(condition);
  }

  /** These sources have told all they have, unless that is still being read. */
  finish(sources: readonly ReachableSource[]): void {
    for (const { id } of sources) {
      if (this.unreadSourceIds.includes(id)) continue;
      this.hasNews = this.pending.delete(id) || this.hasNews;
    }
    if (!this.hasNews || this.hasEnded || this.reasonsToWait.some((holds) => holds())) return;
    this.hasNews = false;
    const indexed = [...this.indexed.values()];
    const known = new Set(indexed.map(({ sourceId }) => sourceId));
    const fromBefore = this.lastFound.filter(
      ({ sourceId }) => this.pending.has(sourceId) && !known.has(sourceId),
    );
    this.publish({
      candidates: [...indexed, ...this.answers, ...fromBefore],
      totalSources: this.total,
      searchedSources: this.total - this.pending.size,
      pendingSourceIds: [...this.pending],
      unreadSourceIds: this.unreadSourceIds,
      complete: this.pending.size === 0,
    });
  }

  /** After a failure the rest would look like all there is. */
  end(): void {
    this.hasEnded = true;
  }
}

/** What is called exactly so is as good as what has the number, but doesn't take its place. */
function isSurerThan(known: StreamCandidate, candidate: StreamCandidate): boolean {
  return known.matchKind === 'tmdbExact'
    ? candidate.matchKind !== 'tmdbExact'
    : matchRank(known) < matchRank(candidate);
}

/** Addons call their streams by their places: a row that has the focus must not become another stream. */
function withFormerIds(
  candidates: readonly StreamCandidate[],
  before: readonly StreamCandidate[],
): readonly StreamCandidate[] {
  const former = new Map(before.map(({ origin, id }) => [origin?.name, id]));
  const taken = new Set(candidates.map(({ origin }) => former.get(origin?.name)));
  const free = candidates.map(({ id }) => id).filter((id) => !taken.has(id));
  return candidates.map((one) => ({
    ...one,
    id: former.get(one.origin?.name) ?? free.shift() ?? one.id,
  }));
}
