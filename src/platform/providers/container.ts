/*
 * Keeps a node for each provider in use, filed by group and then key, and passes reads,
 * subscriptions and invalidations on to it. A missing node is made on demand, with an override
 * swapped in if one matches the group, and it takes itself out of the maps through onEnd. Outdated
 * nodes gather in a set that one microtask works off. After dispose, asking for a node throws.
 */
import type { Family } from './family.ts';
import { ProviderNode } from './node.ts';
import { BasicProvider, type Provider } from './provider.ts';
import type { ListenOptions, Reader } from './ref.ts';

/** Puts another provider, or family, in the place of one. */
export interface Override {
  /**
   * Matched by group alone: an override applies to each key filed under that group.
   */
  readonly group: object;
  readonly replacement: (original: Provider<never>) => Provider<never>;
}

interface Updatable {
  updateIfHeard(): void;
}

export type FailureObserver = (provider: Provider<never>, error: unknown) => void;

interface ContainerOptions {
  readonly overrides?: readonly Override[];
  readonly onFailure?: FailureObserver;
}

export function override<T>(original: Provider<T>, replacement: Provider<T>): Override {
  return { group: original.group, replacement: () => replacement };
}

export function overrideValue<T>(original: Provider<T>, value: NoInfer<T>): Override {
  return override(original, new BasicProvider<T>((run) => run.set(value)));
}

export function overrideFamily<Argument, Member extends Provider<never>>(
  original: Family<Argument, Member>,
  replacement: (argument: Argument) => Member,
): Override {
  return {
    group: original.group,
    // The argument is the one the original family stored on its member, so asking for original(7)
    // builds replacement(7).
    replacement: (member) => replacement(member.argument as Argument),
  };
}

/** Holds the values of all providers of one app. */
export class ProviderContainer implements Reader {
  private readonly groups = new Map<object, Map<string, ProviderNode<unknown>>>();
  private readonly overrides: Map<object, Override['replacement']>;
  private readonly outdated = new Set<Updatable>();
  private readonly onFailure?: FailureObserver;
  private isFlushPlanned = false;
  isDisposed = false;
  /** How many computations are running inside each other. */
  buildDepth = 0;

  constructor(options: ContainerOptions = {}) {
    this.overrides = new Map(options.overrides?.map((one) => [one.group, one.replacement]));
    this.onFailure = options.onFailure;
  }

  read<T>(provider: Provider<T>): T {
    return this.node(provider).read();
  }

  listen<T>(
    provider: Provider<T>,
    listener: (value: T, previous: T | undefined) => void,
    options?: ListenOptions,
  ): () => void {
    return this.node(provider).listen(listener, undefined, options?.immediate);
  }

  listenTo<T, Part>(
    provider: Provider<T>,
    select: (value: T) => Part,
    listener: (value: Part, previous: Part | undefined) => void,
    options?: ListenOptions,
  ): () => void {
    return this.node(provider).listen(listener, select, options?.immediate);
  }

  invalidate(target: Provider<never> | Family<never, unknown>): void {
    const members = this.groups.get(target.group);
    if (!members) return;
    // A family has no `start`, so all its members are chosen. A provider that has no node yet
    // gives undefined and is skipped, not created.
    const chosen = 'start' in target ? [members.get(target.key)] : [...members.values()];
    for (const node of chosen) node?.invalidate();
  }

  exists(provider: Provider<never>): boolean {
    return this.groups.get(provider.group)?.has(provider.key) ?? false;
  }

  /** Ends all providers; what they still publish is dropped. */
  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    // Copied first, since each node deletes itself from these maps as it ends. With A1, B1, A2
    // made in that order the list is A1, A2, B1, and B1 ends first.
    const nodes = [...this.groups.values()].flatMap((members) => [...members.values()]);
    for (const node of nodes.toReversed()) node.dispose();
  }

  /** The place of a provider's value, made when it is first asked for. */
  node<T>(provider: Provider<T>): ProviderNode<T> {
    if (this.isDisposed) throw new Error('The container of this provider has ended.');
    const members = this.groups.get(provider.group) ?? new Map<string, ProviderNode<unknown>>();
    this.groups.set(provider.group, members);
    const known = members.get(provider.key);
    if (known) return known as ProviderNode<T>;

    // The override is resolved once per node, with the provider asked for; the node keeps the
    // result until it ends.
    const replacement = this.overrides.get(provider.group)?.(provider) as Provider<T> | undefined;
    const node = new ProviderNode(this, replacement ? inPlaceOf(provider, replacement) : provider);
    members.set(provider.key, node as ProviderNode<unknown>);
    // Once this has run, the next request makes a new node that computes from the start.
    node.onEnd = () => {
      members.delete(provider.key);
      this.outdated.delete(node);
      if (members.size === 0) this.groups.delete(provider.group);
    };
    return node;
  }

  /** Something it watches changed: computed anew soon, if anybody listens. */
  planUpdate(node: Updatable): void {
    // A set, so a node reported three times before the flush is updated once.
    this.outdated.add(node);
    if (this.isFlushPlanned) return;
    this.isFlushPlanned = true;
    queueMicrotask(() => this.flush());
  }

  report(provider: Provider<never>, error: unknown): void {
    this.onFailure?.(provider, error);
  }

  private flush(): void {
    // Flag and set are reset before any node runs: an update can outdate further nodes, and those
    // need a flush of their own.
    this.isFlushPlanned = false;
    const nodes = [...this.outdated];
    this.outdated.clear();
    for (const node of nodes) node.updateIfHeard();
  }
}

/** Takes the name over too, so that whoever asks for the original finds the replacement. */
function inPlaceOf<T>(
  { group, key, argument }: Provider<T>,
  replacement: Provider<T>,
): Provider<T> {
  // The original's three fields come last and so win over the replacement's. The replacement
  // itself stays unchanged, as `override` hands out the same object for each member of a group.
  return { ...replacement, group, key, argument };
}
