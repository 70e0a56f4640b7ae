/*
 * Carries one computation of a provider from its start to its release. What the body watches
 * becomes links to other nodes, and cleanup gathers in a list that `end` runs. The former run is
 * kept while work is open, so that its links last until this run has made its own; `release` then
 * drops them. Since a body may go on after a newer run replaced its own, setting a value, watching
 * and invalidating itself first ask the node whether this run is still current.
 */
import { throwLater } from '../host/throw_later.ts';
import type { Family } from './family.ts';
import type { ProviderNode, Watcher } from './node.ts';
import type { Provider, Run } from './provider.ts';
import type { ListenOptions, Ref } from './ref.ts';

/** What a run holds of a provider that it watches. */
interface WatchedLink {
  hasNews(): boolean;
  end(): void;
}

/** One computation of a provider, and what its body works with. */
export class NodeRun<T> implements Run<T>, Ref, Watcher {
  private readonly links = new Set<WatchedLink>();
  private readonly ends: (() => void)[] = [];
  private readonly cancels: (() => void)[] = [];
  private readonly resumes: (() => void)[] = [];
  private openWork = 0;

  constructor(
    private readonly node: ProviderNode<T>,
    /** Holds on to what the run before watched, until this one knows what it needs. */
    private former: NodeRun<T> | undefined,
  ) {}

  get ref(): Ref {
    return this;
  }

  get provider(): Provider<T> {
    return this.node.provider;
  }

  get isCurrent(): boolean {
    return this.node.isCurrent(this);
  }

  get isWorking(): boolean {
    return this.openWork > 0;
  }

  get state(): T | undefined {
    return this.node.state;
  }

  set(value: T): void {
    // A value that comes late from a replaced run is dropped, so it can't overwrite that of the
    // newer one.
    if (this.isCurrent) this.node.publish(value);
  }

  fail(error: unknown): void {
    this.node.container.report(this.node.provider, error);
  }

  begin(): () => void {
    this.openWork++;
    let isOpen = true;
    return () => {
      // Each piece of work counts down once. With two open, ending the first one twice would
      // otherwise bring the count to 0 and let go of the former run while the second still works.
      if (!isOpen) return;
      isOpen = false;
      this.openWork--;
      this.settleIfDone();
      this.node.planEnd();
    };
  }

  settleIfDone(): void {
    if (this.openWork > 0) return;
    this.former?.release();
    this.former = undefined;
  }

  watch<Value, Part = Value>(provider: Provider<Value>, select?: (value: Value) => Part): Part {
    const { container } = this.node;
    // A replaced run gets the plain value and adds no link, so later changes of that provider
    // don't come back to it.
    if (!this.isCurrent) {
      const value = container.read(provider);
      return select ? select(value) : (value as unknown as Part);
    }
    const link = container.node(provider).watchedBy(this, select);
    this.links.add(link);
    return link.read() as Part;
  }

  read<Value>(provider: Provider<Value>): Value {
    return this.node.container.read(provider);
  }

  listen<Value>(
    provider: Provider<Value>,
    listener: (value: Value, previous: Value | undefined) => void,
    options?: ListenOptions,
  ): () => void {
    return this.own(this.node.container.listen(provider, listener, options));
  }

  listenTo<Value, Part>(
    provider: Provider<Value>,
    select: (value: Value) => Part,
    listener: (value: Part, previous: Part | undefined) => void,
    options?: ListenOptions,
  ): () => void {
    return this.own(this.node.container.listenTo(provider, select, listener, options));
  }

  invalidate(target: Provider<never> | Family<never, unknown>): void {
    this.node.container.invalidate(target);
  }

  invalidateSelf(): void {
    if (this.isCurrent) this.node.invalidate();
  }

  exists(provider: Provider<never>): boolean {
    return this.node.container.exists(provider);
  }

  onDispose(work: () => void): void {
    // Cleanup that comes too late for `end` runs at once, so a listener added by a replaced run is
    // ended straight away.
    if (this.isCurrent) this.ends.push(work);
    else work();
  }

  onCancel(work: () => void): void {
    // Unlike the work for disposal these stay in their list, and run again at each later
    // cancellation.
    this.cancels.push(work);
  }

  onResume(work: () => void): void {
    this.resumes.push(work);
  }

  keepAlive(): () => void {
    return this.own(this.node.hold());
  }

  /** Its value is given up, or about to be replaced. */
  end(): void {
    // Emptied before it runs, so a second `end` repeats nothing.
    runAll(this.ends.splice(0));
  }

  /** Lets go of all it watched. */
  release(): void {
    for (const link of this.links) link.end();
    this.links.clear();
    // A run let go with work still open holds its former one yet, whose links would otherwise
    // stay.
    this.former?.release();
    this.former = undefined;
  }

  hasNews(): boolean {
    for (const link of this.links) if (link.hasNews()) return true;
    return false;
  }

  touch(): void {
    if (this.isCurrent) this.node.touch();
  }

  isHeard(): boolean {
    return this.node.heardAs(this);
  }

  tellCancelled(): void {
    runAll(this.cancels);
  }

  tellResumed(): void {
    runAll(this.resumes);
  }

  private own(end: () => void): () => void {
    // Stays registered even if the caller ends it earlier, so `end` must bear a second call.
    this.onDispose(end);
    return end;
  }
}

/** A failing one must neither keep the others from running nor the provider from going on. */
function runAll(works: readonly (() => void)[]): void {
  for (const work of works) {
    try {
      work();
    } catch (error) {
      throwLater(error);
    }
  }
}
