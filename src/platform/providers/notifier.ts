import { AsyncProvider, settle } from './async_provider.ts';
import type { AsyncValue } from './async_value.ts';
import { facetOf } from './facet.ts';
import { BasicProvider, type Provider, type ProviderOptions, type Run } from './provider.ts';
import type { Ref } from './ref.ts';

/** Holds a state and the only ways to change it. One instance serves all runs of its provider. */
abstract class StateHolder<State> {
  /** Hidden from its heirs, whose operations may have any name. */
  #run?: Run<State>;

  protected get ref(): Ref {
    return this.#present.ref;
  }

  protected get state(): State {
    return this.#present.state as State;
  }

  /** Replaces the state whole; does nothing once the provider is gone. */
  protected set state(next: State) {
    this.#present.set(next);
  }

  /** For the provider: a run begins. */
  attach(run: Run<State>): void {
    this.#run = run;
  }

  get #present(): Run<State> {
    if (!this.#run) throw new Error('A state holder lives in a provider: read it from there.');
    return this.#run;
  }
}

export abstract class Notifier<State> extends StateHolder<State> {
  abstract build(): State;
}

export abstract class AsyncNotifier<T> extends StateHolder<AsyncValue<T>> {
  abstract build(): Promise<T> | T;
}

/** The class of a state holder, or a function that makes one. */
type HolderMaker<Holder> = (new () => Holder) | (() => Holder);

class NotifierProvider<State, Holder extends Notifier<State>> extends BasicProvider<State> {
  constructor(
    private readonly make: HolderMaker<Holder>,
    options?: ProviderOptions<State>,
  ) {
    super((run) => {
      const holder = run.ref.watch(instanceOf(run.provider, make));
      holder.attach(run);
      run.set(holder.build());
    }, options);
  }

  /** The state holder itself, for its operations. */
  get notifier(): BasicProvider<Holder> {
    return holderOf(this, this.make);
  }
}

class AsyncNotifierProvider<T, Holder extends AsyncNotifier<T>> extends AsyncProvider<T> {
  constructor(
    private readonly make: HolderMaker<Holder>,
    options?: ProviderOptions<AsyncValue<T>>,
  ) {
    super((run) => {
      const holder = run.ref.watch(instanceOf(run.provider, make));
      holder.attach(run);
      settle(run, () => holder.build());
    }, options);
  }

  get notifier(): BasicProvider<Holder> {
    return holderOf(this, this.make);
  }
}

export function notifierProvider<State, Holder extends Notifier<State>>(
  make: HolderMaker<Holder & Notifier<State>>,
  options?: ProviderOptions<State>,
): NotifierProvider<State, Holder> {
  return new NotifierProvider(make, options);
}

export function asyncNotifierProvider<T, Holder extends AsyncNotifier<T>>(
  make: HolderMaker<Holder & AsyncNotifier<T>>,
  options?: ProviderOptions<AsyncValue<T>>,
): AsyncNotifierProvider<T, Holder> {
  return new AsyncNotifierProvider(make, options);
}

function instanceOf<Holder>(
  source: Provider<never>,
  make: HolderMaker<Holder>,
): BasicProvider<Holder> {
  return facetOf(source, 'instance', () => (isClass(make) ? new make() : make()));
}

function holderOf<Holder>(
  source: Provider<never>,
  make: HolderMaker<Holder>,
): BasicProvider<Holder> {
  return facetOf(source, 'notifier', (ref) => {
    // Its operations read the state, so the state comes first.
    ref.watch(source, () => null);
    return ref.watch(instanceOf(source, make));
  });
}

function isClass<Holder>(make: HolderMaker<Holder>): make is new () => Holder {
  return make.prototype instanceof StateHolder;
}
