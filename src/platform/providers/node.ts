import { throwLater } from '../host/throw_later.ts';
import type { ProviderContainer } from './container.ts';
import type { Provider } from './provider.ts';
import { NodeRun } from './run.ts';
import { sameValue } from './same_value.ts';

/** Unsure: something it watches was touched, so its links must be looked at. */
type Freshness = 'fresh' | 'unsure' | 'stale';

/** Who watches, as far as the watched one needs to know. */
export interface Watcher {
  touch(): void;
  isHeard(): boolean;
}

/** How long a value that a view read waits for the view to listen. */
const VIEW_GRACE_MS = 1000;

/** One provider's value in a container: computed when asked for, and told to whoever listens. */
export class ProviderNode<T> {
  version = 0;
  hasState = false;
  onEnd: () => void = () => undefined;
  private value: T | undefined;
  private failure: { readonly error: unknown } | undefined;
  private run: NodeRun<T> | undefined;
  private freshness: Freshness = 'stale';
  private isBuilding = false;
  private isDisposed = false;
  private isCancelled = false;
  private holds = 0;
  private readonly links = new Set<Link<T>>();
  private readonly listeners = new Set<{ tellNews(): void }>();

  constructor(
    readonly container: ProviderContainer,
    readonly provider: Provider<T>,
  ) {}

  read(): T {
    this.update();
    this.planEnd();
    return this.outcome;
  }

  /** The value as it stands, without computing it. */
  get state(): T | undefined {
    return this.value;
  }

  private get outcome(): T {
    if (this.failure) throw this.failure.error;
    return this.value as T;
  }

  /** Brings the value up to date. */
  update(): void {
    if (this.isBuilding) {
      throw new Error(`The provider ${this.provider.group.name ?? ''} watches itself.`);
    }
    if (this.freshness === 'unsure') {
      this.freshness = this.run?.hasNews() ? 'stale' : 'fresh';
    }
    if (this.freshness === 'stale') this.compute();
  }

  listen<Part = T>(
    hear: (value: Part, previous: Part | undefined) => void,
    select?: (value: T) => Part,
    immediate = false,
  ): () => void {
    this.update();
    const listener = new Listener<T, Part>(this, hear, select);
    this.listeners.add(listener);
    this.resume();
    if (immediate) listener.tell();
    return () => {
      listener.end();
      if (this.listeners.delete(listener)) this.planEnd();
    };
  }

  watchedBy(run: Watcher, select?: (value: T) => unknown): Link<T> {
    this.update();
    const link = new Link<T>(this, run, select);
    this.links.add(link);
    this.resume();
    return link;
  }

  unwatch(link: Link<T>): void {
    if (this.links.delete(link)) this.planEnd();
  }

  /** Keeps the value although nobody listens. */
  hold(): () => void {
    let isHeld = true;
    this.holds++;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      this.holds--;
      this.planEnd();
    };
  }

  /** A view reads before it can listen: the value must not be thrown away in between. */
  holdForView(): void {
    if (!this.provider.options.auto || this.listeners.size > 0) return;
    setTimeout(this.hold(), VIEW_GRACE_MS);
  }

  invalidate(): void {
    this.freshness = 'stale';
    this.container.planUpdate(this);
    this.touchWatchers();
  }

  /** Something it watches may have changed. */
  touch(): void {
    if (this.freshness !== 'fresh') return;
    this.freshness = 'unsure';
    this.container.planUpdate(this);
    this.touchWatchers();
  }

  updateIfHeard(): void {
    if (this.isDisposed || !this.isHeard()) return;
    this.update();
    this.tellListeners();
  }

  publish(value: T): void {
    if (this.hasState && !this.failure && this.isSame(this.value!, value)) return;
    this.value = value;
    this.hasState = true;
    this.failure = undefined;
    this.announce();
  }

  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    this.run?.end();
    this.run?.release();
    this.run = undefined;
    this.listeners.clear();
    this.onEnd();
  }

  /** Thrown away soon, if it is to live only while somebody listens and nobody does. */
  planEnd(): void {
    if (this.isDisposed || this.isListenedTo()) return;
    if (!this.isCancelled) {
      this.isCancelled = true;
      this.run?.tellCancelled();
    }
    if (!this.provider.options.auto) return;
    queueMicrotask(() => {
      if (!this.isListenedTo() && this.holds === 0 && !this.run?.isWorking) this.dispose();
    });
  }

  private compute(): void {
    const former = this.run;
    former?.end();
    const run = new NodeRun<T>(this, former);
    this.run = run;
    this.freshness = 'fresh';
    this.isBuilding = true;
    this.container.buildDepth++;
    try {
      this.provider.start(run);
    } catch (error) {
      this.failure = { error };
      this.announce();
      run.fail(error);
    } finally {
      this.container.buildDepth--;
      this.isBuilding = false;
      run.settleIfDone();
    }
  }

  private isSame(a: T, b: T): boolean {
    const { options } = this.provider;
    return options.equals ? options.equals(a, b) : Object.is(a, b);
  }

  private announce(): void {
    this.version++;
    this.touchWatchers();
    // In the middle of a computation nobody may be called back: they hear of it right after.
    if (this.container.buildDepth > 0) this.container.planUpdate(this);
    else this.tellListeners();
  }

  private tellListeners(): void {
    for (const listener of this.listeners) {
      try {
        listener.tellNews();
      } catch (error) {
        // Others listen too, to this provider and to those whose turn comes next.
        throwLater(error);
      }
    }
  }

  private touchWatchers(): void {
    for (const link of this.links) link.run.touch();
  }

  private isListenedTo(): boolean {
    return this.listeners.size > 0 || this.links.size > 0;
  }

  private isHeard(): boolean {
    if (this.listeners.size > 0) return true;
    for (const link of this.links) if (link.run.isHeard()) return true;
    return false;
  }

  isCurrent(run: NodeRun<T>): boolean {
    return this.run === run && !this.isDisposed;
  }

  heardAs(run: NodeRun<T>): boolean {
    return this.isCurrent(run) && this.isHeard();
  }

  private resume(): void {
    if (!this.isCancelled) return;
    this.isCancelled = false;
    this.run?.tellResumed();
  }
}

const NOTHING_SEEN = Symbol('nothing seen');

/** A run of one provider watches another provider, or a part of it. */
class Link<T> {
  private seenVersion: number;
  private seenPart: unknown = NOTHING_SEEN;

  constructor(
    readonly source: ProviderNode<T>,
    readonly run: Watcher,
    private readonly select?: (value: T) => unknown,
  ) {
    this.seenVersion = source.version;
  }

  /** Where it fails the run goes on watching, and so hears when there is a value. */
  read(): unknown {
    const value = this.source.read();
    if (!this.select) return value;
    this.seenPart = this.select(value);
    return this.seenPart;
  }

  end(): void {
    this.source.unwatch(this);
  }

  hasNews(): boolean {
    this.source.update();
    if (this.source.version === this.seenVersion) return false;
    if (!this.select) return true;
    try {
      if (!sameValue(this.select(this.source.read()), this.seenPart)) return true;
    } catch {
      // The source failed: the run that watches must hear of it.
      return true;
    }
    this.seenVersion = this.source.version;
    return false;
  }
}

class Listener<T, Part> {
  private seenVersion: number;
  private seen: Part | undefined;
  private isEnded = false;

  constructor(
    private readonly node: ProviderNode<T>,
    private readonly hear: (value: Part, previous: Part | undefined) => void,
    private readonly select?: (value: T) => Part,
  ) {
    this.seenVersion = node.version;
    this.seen = this.choose();
  }

  tell(): void {
    this.hear(this.seen as Part, undefined);
  }

  tellNews(): void {
    if (this.isEnded || this.node.version === this.seenVersion) return;
    this.seenVersion = this.node.version;
    const previous = this.seen;
    this.seen = this.choose();
    if (this.select && sameValue(previous, this.seen)) return;
    this.hear(this.seen as Part, previous);
  }

  end(): void {
    this.isEnded = true;
  }

  private choose(): Part | undefined {
    const { state, hasState } = this.node;
    return this.select && hasState ? this.select(state as T) : (state as Part | undefined);
  }
}
