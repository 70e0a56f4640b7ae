/*
 * Keeps answers about series under keys for 15 minutes, and carries the facts and the clock for
 * those who load them.
 */
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { provider } from '../../platform/providers/providers.ts';
import { RecentAnswers } from '../../sources/adapters/recent_answers.ts';
import { type SeriesFacts, seriesFactsProvider } from './series_facts.ts';

const KEPT_MS = 900_000;

/** What is known of series, good for a quarter of an hour. Failures are asked again. */
export class TimedRequestCache {
  private readonly answers: RecentAnswers;

  constructor(
    readonly facts: SeriesFacts,
    readonly clock: Clock,
  ) {
    this.answers = new RecentAnswers(clock);
  }

  getOrFetch<Answer>(key: string, load: () => Promise<Answer>): Promise<Answer> {
    // The key must tell apart kinds of answer too, since nothing checks a kept one against Answer.
    return this.answers.get(key, load, () => KEPT_MS);
  }
}

/**
 * New facts or a new clock make a new, empty cache.
 */
export const timedRequestCacheProvider = provider(
  (ref) => new TimedRequestCache(ref.watch(seriesFactsProvider), ref.watch(clockProvider)),
);
