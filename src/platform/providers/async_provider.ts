import { AsyncValue } from './async_value.ts';
import { facetOf } from './facet.ts';
import { BasicProvider, type ProviderOptions, type Run } from './provider.ts';
import type { Ref } from './ref.ts';
import { type Outcome, withResolvers } from './with_resolvers.ts';

/** A provider whose value arrives later, or again and again. */
export class AsyncProvider<T> extends BasicProvider<AsyncValue<T>> {
  /** What the running work brings: `await ref.watch(someProvider.future)`. */
  get future(): BasicProvider<Promise<T>> {
    return facetOf(this, 'future', (ref) => ref.watch(this, (value) => value.future));
  }
}

export function asyncProvider<T>(
  build: (ref: Ref) => Promise<T> | T,
  options?: ProviderOptions<AsyncValue<T>>,
): AsyncProvider<T> {
  return new AsyncProvider((run) => settle(run, build), options);
}

/**
 * The body tells its values by `emit`; what it watches, also later on, starts it anew, and then it gets the
 * last one.
 */
export function streamProvider<T>(
  build: (ref: Ref, emit: (value: T) => void, last?: T) => Promise<void> | void,
  options?: ProviderOptions<AsyncValue<T>>,
): AsyncProvider<T> {
  return new AsyncProvider((run) => {
    const last = run.state?.value;
    const pending = new Pending(run);
    void pending.fillBy(() => build(run.ref, (value) => pending.succeed(value), last));
  }, options);
}

/** Runs the work and publishes loading, then its value or its error. */
export function settle<T>(run: Run<AsyncValue<T>>, work: (ref: Ref) => Promise<T> | T): void {
  const pending = new Pending(run);
  void pending.fillBy(() => {
    const result = work(run.ref);
    if (!(result instanceof Promise)) return pending.succeed(result);
    return result.then((value) => pending.succeed(value));
  });
}

/** The value that is waited for. A newer run takes the wait over, so nobody is left behind. */
class Pending<T> {
  private readonly promise: Promise<T>;
  private readonly outcome: Outcome<T>;
  /** The provider stays until the first value is there, also when nobody but a waiting call wants it. */
  private readonly endWork: () => void;

  constructor(private readonly run: Run<AsyncValue<T>>) {
    const previous = run.state;
    const open = previous && openOutcomes.get(previous.future);
    if (previous && open) {
      this.promise = previous.future;
      this.outcome = { ...(open as Outcome<T>) };
    } else {
      const { promise, resolve, reject } = withResolvers<T>();
      promise.catch(() => undefined);
      this.promise = promise;
      this.outcome = { resolve, reject };
    }
    openOutcomes.set(this.promise, this.outcome);
    this.endWork = run.begin();
    run.set(AsyncValue.loading(this.promise, previous));
  }

  async fillBy(work: () => Promise<void> | void): Promise<void> {
    try {
      const waiting = work();
      if (waiting) await waiting;
    } catch (error) {
      this.fail(error);
    }
  }

  succeed(value: T): void {
    if (this.run.isCurrent) {
      const first = openOutcomes.delete(this.promise);
      this.outcome.resolve(value);
      this.run.set(AsyncValue.data(value, first ? this.promise : undefined));
    } else this.passOn();
    this.endWork();
  }

  fail(error: unknown): void {
    if (this.run.isCurrent) {
      const first = openOutcomes.delete(this.promise);
      this.outcome.reject(error);
      this.run.set(AsyncValue.failed(error, first ? this.promise : undefined, this.run.state));
      this.run.fail(error);
    } else this.passOn();
    this.endWork();
  }

  /** No newer run has taken the wait over where a value was set before it began. */
  private passOn(): void {
    const future = this.run.state?.future;
    const isOurs = openOutcomes.get(this.promise) === this.outcome;
    if (!isOurs || !future || future === this.promise) return;
    openOutcomes.delete(this.promise);
    future.then(this.outcome.resolve, this.outcome.reject);
  }
}

/** Each is that of the newest run which waits. */
const openOutcomes = new WeakMap<Promise<unknown>, unknown>();
