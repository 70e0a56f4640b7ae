/*
 * Drives providers through the public module and compares what readers and listeners get with
 * expected values. The containers are made inside the tests, so no provider state passes from one
 * test to the next. Two habits of the container shape the steps: without a listener, a changed
 * provider is computed only at its next read; with one, the change is worked through on its own,
 * and the test lets a turn pass before it looks. Spies count the computations where it matters how
 * often a body runs, not only what it answers.
 */
import { expect, test, vi } from 'vitest';
import {
  AsyncNotifier,
  AsyncValue,
  Notifier,
  ProviderContainer,
  asyncNotifierProvider,
  asyncProvider,
  family,
  notifierProvider,
  override,
  overrideFamily,
  provider,
  streamProvider,
  watchPart,
} from './providers.ts';

/**
 * The mock below is moved above the imports, so its factory can only use what was made by
 * `hoisted`. The spy stands in for `throwLater`: a listener's error is counted here and does not
 * surface as an uncaught one.
 */
const thrown = vi.hoisted(() => vi.fn());
vi.mock(import('../host/throw_later.ts'), () => ({ throwLater: thrown }));

class Counter extends Notifier<number> {
  build() {
    return 0;
  }
  set(value: number) {
    this.state = value;
  }
}

/**
 * A timer fires only after the promise callbacks already queued, so one turn lets settled promises
 * and their followers finish first.
 */
const nextTurn = () => new Promise<void>((resolve) => setTimeout(resolve, 0));

/**
 * Reading `notifier` also computes the state, because the holder is handed out only after its
 * source was watched. So `counter` is attached to a run and stands at 0, and `set` works at once.
 */
function counterWorld() {
  const counterProvider = notifierProvider(Counter);
  const container = new ProviderContainer();
  return { counterProvider, container, counter: container.read(counterProvider.notifier) };
}

test('a provider is created when first read, kept, and computed again after a change', () => {
  const { counterProvider, container, counter } = counterWorld();
  const build = vi.fn((value: number) => value * 2);
  const doubleProvider = provider((ref) => build(ref.watch(counterProvider)));

  // Must come before the first read, which creates the provider. Asking creates nothing.
  expect(container.exists(doubleProvider)).toBe(false);
  expect([container.read(doubleProvider), container.read(doubleProvider)]).toEqual([0, 0]);
  expect(build).toHaveBeenCalledTimes(1);
  // No read lies between the two changes and nobody listens, so 4 is never doubled: the next read
  // computes once, from 5, and gives 10.
  counter.set(4);
  counter.set(5);
  expect(container.read(doubleProvider)).toBe(10);
  expect(build).toHaveBeenCalledTimes(2);
});

test('a watcher of two branches of one source never sees one of them outdated', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const evenProvider = provider((ref) => ref.watch(counterProvider) % 2 === 0);
  const halfProvider = provider((ref) => ref.watch(counterProvider) / 2);
  const seen: string[] = [];
  container.listen(
    provider((ref) => `${ref.watch(evenProvider)} ${ref.watch(halfProvider)}`),
    (value) => seen.push(value),
  );
  // Both branches change here: 2 gives true and 1, then 3 gives false and 1.5. Were the joined
  // provider computed between its two sources, a mixture such as "false 1" would turn up in
  // `seen`.
  counter.set(2);
  await nextTurn();
  counter.set(3);
  await nextTurn();
  // The starting text "true 0" is absent, since a listener without `immediate` hears only of
  // changes.
  expect(seen).toEqual(['true 1', 'false 1.5']);
});

test('a watched or heard part of a value tells only its own changes', async () => {
  const pairProvider = notifierProvider(
    class extends Notifier<{ name: string; tags: string[] }> {
      build() {
        return { name: 'a', tags: ['x'] };
      }
      set(name: string, tags: string[]) {
        this.state = { name, tags };
      }
    },
  );
  const container = new ProviderContainer();
  const pair = container.read(pairProvider.notifier);
  const build = vi.fn((tags: string[]) => tags.length);
  const heard = vi.fn();
  container.listen(
    provider((ref) => build(ref.watch(pairProvider, (value) => value.tags))),
    () => undefined,
  );
  container.listenTo(pairProvider, (value) => value.name, heard);

  // The tags are a new array with the same content. The build count stays at 1 because a part is
  // compared by its value, not by identity.
  pair.set('b', ['x']);
  await nextTurn();
  expect(build).toHaveBeenCalledTimes(1);
  expect(heard.mock.calls).toEqual([['b', 'a']]);
  // Now the other way round: the name stays "b", so only the watcher of the tags is computed
  // again.
  pair.set('b', ['x', 'y']);
  await nextTurn();
  expect(build).toHaveBeenCalledTimes(2);
  expect(heard).toHaveBeenCalledTimes(1);
});

test('a part of a value that is not there yet is watched until it is', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const lateProvider = asyncProvider(async (ref) => ref.watch(counterProvider) + 1);
  const readyProvider = provider((ref) =>
    ref.watch(lateProvider, ({ hasValue, value }) => {
      // A selector may throw. The reader gets the error, yet the source remains watched, so the
      // arrival of the value has the provider computed anew.
      if (!hasValue) throw new Error('not there yet');
      return value;
    }),
  );
  expect(() => container.read(readyProvider)).toThrow('not there yet');
  await nextTurn();
  expect(container.read(readyProvider)).toBe(1);
  counter.set(1);
  // The wait is needed: while the newer run is under way the old value is still there, and the
  // selector would answer 1.
  await container.read(lateProvider.future);
  expect(container.read(readyProvider)).toBe(2);
});

test('a listener that fails keeps no other from hearing, at once or later', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const heard: number[] = [];
  // Makes a new provider at each call, so the failing listener and the healthy one sit on
  // different providers with one common source.
  const next = (step: number) => provider((ref) => ref.watch(counterProvider) + step);
  container.listen(next(1), () => {
    throw new Error('broken');
  });
  container.listen(next(2), (value) => heard.push(value));
  for (const value of [1, 2]) {
    counter.set(value);
    await nextTurn();
  }
  // The healthy listener began second, so it hears 1 + 2 and 2 + 2 only if the failure before it
  // does not stop the round. The spy gets one error for each of the two changes.
  expect(heard).toEqual([3, 4]);
  expect(thrown).toHaveBeenCalledTimes(2);
});

test('an asynchronous value keeps the old one while reloading and drops the result of an older run', async () => {
  const { counterProvider, container, counter } = counterWorld();
  // Keeps the resolver of each run under the counter value it started from, so the test decides
  // which run finishes first.
  const answers = new Map<number, (text: string) => void>();
  const textProvider = asyncProvider(async (ref) => {
    const number = ref.watch(counterProvider);
    return new Promise<string>((resolve) => answers.set(number, resolve));
  });
  // With a listener the change to 1 starts its run without a read. Otherwise `answers` would hold
  // no resolver for 1 after the turn.
  container.listen(textProvider, () => undefined);
  const facts = () => {
    const { isLoading, value, hasError } = container.read(textProvider);
    return { isLoading, value, hasError };
  };
  expect(facts()).toEqual({ isLoading: true, value: undefined, hasError: false });
  const awaited = container.read(textProvider.future);

  counter.set(1);
  await nextTurn();
  answers.get(1)!('one');
  // Whoever waited for the older run gets what the newer one brought.
  expect(await awaited).toBe('one');
  // Run 0 answers last, after run 1 has set "one". Its text must not replace the newer one.
  answers.get(0)!('zero');
  await nextTurn();
  expect(facts()).toEqual({ isLoading: false, value: 'one', hasError: false });

  // Read directly after the change: the run for 2 has no answer yet, so loading is true while
  // "one" remains.
  counter.set(2);
  expect(facts()).toEqual({ isLoading: true, value: 'one', hasError: false });
});

test('a failed reload keeps the value beside the error, and the failure is reported', async () => {
  let fails = false;
  const reported = vi.fn();
  const container = new ProviderContainer({ onFailure: (_, error) => reported(error) });
  const listProvider = asyncProvider(async () => {
    if (fails) throw new Error('away');
    return ['a'];
  });
  expect(await container.read(listProvider.future)).toEqual(['a']);
  fails = true;
  // Nobody listens, so this only marks the value as outdated; reading the future on the next line
  // starts the failing run.
  container.invalidate(listProvider);
  await expect(container.read(listProvider.future)).rejects.toThrow('away');
  const { value, hasValue, hasError, isLoading } = container.read(listProvider);
  expect({ value, hasValue, hasError, isLoading }).toEqual({
    value: ['a'],
    hasValue: true,
    hasError: true,
    isLoading: false,
  });
  expect(reported).toHaveBeenCalledTimes(1);
});

test('watching still works after an await', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const lateProvider = asyncProvider(async (ref) => {
    // The watch below happens when the synchronous part of the body is long over. The change to 7
    // gives 107 only if that late watch was still recorded for the run.
    await Promise.resolve();
    return ref.watch(counterProvider) + 100;
  });
  container.listen(lateProvider, () => undefined);
  expect(await container.read(lateProvider.future)).toBe(100);
  counter.set(7);
  expect(await container.read(lateProvider.future)).toBe(107);
});

test('a chain of awaited providers is computed once for each change', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const baseProvider = asyncProvider(async (ref) => ref.watch(counterProvider));
  const build = vi.fn();
  const sumProvider = asyncProvider(async (ref) => {
    build();
    return (await ref.watch(baseProvider.future)) + 1;
  });
  container.listen(sumProvider, () => undefined);
  expect(await container.read(sumProvider.future)).toBe(1);
  counter.set(1);
  expect(await container.read(sumProvider.future)).toBe(2);
  // One run for the first value and one for the change. Reacting both when the base begins to
  // reload and when it arrives would make three.
  expect(build).toHaveBeenCalledTimes(2);
});

test('an awaited part counts from its arrival on, and a failure takes away nothing that is there', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const recordProvider = asyncProvider(async (ref) => {
    const number = ref.watch(counterProvider);
    await nextTurn();
    if (number % 2 === 0) throw new Error('even');
    // Divided by four and cut, 1 and 3 both give a half of 0, and 5 gives 1. Even numbers never
    // get here.
    return { half: Math.trunc(number / 4), number };
  });
  const build = vi.fn();
  const halfProvider = asyncProvider((ref) => {
    build();
    return watchPart(ref, recordProvider, ({ half }) => half);
  });
  container.listen(halfProvider, () => undefined);
  await expect(container.read(halfProvider.future)).rejects.toThrow('even');
  // Even numbers reject, so the error is swallowed; the extra turn lets the dependent provider
  // follow before its value and build count are taken.
  const set = async (number: number) => {
    counter.set(number);
    await container.read(recordProvider.future).catch(() => undefined);
    await nextTurn();
    return [container.read(halfProvider).value, build.mock.calls.length];
  };
  // The first build failed with 0, so the arrival of 1 causes the second. Then 2 fails but leaves
  // the half of 0 in place, 3 gives 0 again, and only 5 brings a new half and a third build.
  expect(await set(1)).toEqual([0, 2]);
  expect(await set(2)).toEqual([0, 2]);
  expect(await set(3)).toEqual([0, 2]);
  expect(await set(5)).toEqual([1, 3]);
});

test('a stream publishes successive values, ends its run when an input changes, and drops late ones', async () => {
  const { counterProvider, container, counter } = counterWorld();
  // One function for each run, in order: the first belongs to counter 0, the second to counter 1.
  // Calling the first after the change plays a late source.
  const emits: ((text: string) => void)[] = [];
  const ended = vi.fn();
  const textProvider = streamProvider<string>((ref, emit) => {
    const number = ref.watch(counterProvider);
    ref.onDispose(() => ended(number));
    emits.push((text) => emit(`${number}${text}`));
  });
  const seen: (string | undefined)[] = [];
  container.listen(textProvider, (state) => seen.push(state.value));
  emits[0]!('a');
  emits[0]!('b');
  counter.set(1);
  await nextTurn();
  emits[0]!('late');
  emits[1]!('c');
  // The second "0b" is heard when the new run begins, for its loading state still carries the old
  // value. "0late" is missing because its run was over.
  expect(seen).toEqual(['0a', '0b', '0b', '1c']);
  expect(ended.mock.calls).toEqual([[0]]);
});

test('members of a family are told apart by the value of their argument and invalidated together', () => {
  const build = vi.fn((query: { text: string; page: number }) => `${query.text}${query.page}`);
  const searchProvider = family((query: { text: string; page: number }) =>
    provider(() => build(query)),
  );
  const container = new ProviderContainer();
  container.read(searchProvider({ text: 'a', page: 1 }));
  // The same query with its properties in another order finds the existing member, so three reads
  // make two builds. Invalidating the family then costs one build for each member.
  container.read(searchProvider({ page: 1, text: 'a' }));
  container.read(searchProvider({ text: 'a', page: 2 }));
  expect(build).toHaveBeenCalledTimes(2);
  container.invalidate(searchProvider);
  container.read(searchProvider({ text: 'a', page: 1 }));
  container.read(searchProvider({ text: 'a', page: 2 }));
  expect(build).toHaveBeenCalledTimes(4);
});

test('an auto provider ends with its last listener, unless it is kept alive', async () => {
  const events: string[] = [];
  const makeProvider = (name: string, keep: boolean) =>
    provider(
      (ref) => {
        // The function that would release the hold is not kept, so this provider stays for the
        // rest of the test.
        if (keep) ref.keepAlive();
        ref.onCancel(() => events.push(`${name} cancelled`));
        ref.onResume(() => events.push(`${name} resumed`));
        ref.onDispose(() => events.push(`${name} disposed`));
        return name;
      },
      { auto: true },
    );
  const [short, kept] = [makeProvider('short', false), makeProvider('kept', true)];
  const container = new ProviderContainer();
  for (const one of [short, kept]) {
    const stop = container.listen(one, () => undefined);
    stop();
    // A second call must not count as another departure: the events show one cancellation for each
    // provider.
    stop();
  }
  await nextTurn();
  expect([container.exists(short), container.exists(kept)]).toEqual([false, true]);
  container.listen(kept, () => undefined);
  // "kept cancelled" precedes "short disposed", so the end does not come at once with the last
  // listener but after the loop has gone on.
  expect(events).toEqual(['short cancelled', 'kept cancelled', 'short disposed', 'kept resumed']);
});

test('an auto provider that is still working ends only after its result was handed over', async () => {
  const container = new ProviderContainer();
  const slowProvider = asyncProvider(
    async (ref) => {
      await nextTurn();
      // Would be false if the provider had been disposed during the wait, although nobody listens
      // and only its future was read.
      return ref.isCurrent;
    },
    { auto: true },
  );
  expect(await container.read(slowProvider.future)).toBe(true);
  await nextTurn();
  expect(container.exists(slowProvider)).toBe(false);
});

test.each(['before', 'after'])(
  'whoever waits for a value gets the newest one, also where another was set %s it was begun anew',
  async (time) => {
    let builds = 0;
    class Names extends AsyncNotifier<string> {
      async build() {
        const name = `read ${++builds}`;
        await nextTurn();
        return name;
      }
      rename(name: string) {
        this.state = AsyncValue.data(name);
      }
    }
    const namesProvider = asyncNotifierProvider(Names);
    const container = new ProviderContainer();
    const first = container.read(namesProvider.future);
    const names = container.read(namesProvider.notifier);
    if (time === 'before') names.rename('set');
    container.invalidate(namesProvider);
    // Starts the second run, as nobody listens. "before" thus sets the name during the first run
    // and "after" during the second; in both cases the first waiter must get "read 2", not "read
    // 1" or "set".
    container.read(namesProvider);
    if (time === 'after') names.rename('set');
    expect(await first).toBe('read 2');
  },
);

test('whoever waits for the first value of an auto stream gets it', async () => {
  const container = new ProviderContainer();
  const slowProvider = streamProvider<string>(
    (_ref, emit) => void nextTurn().then(() => emit('first')),
    { auto: true },
  );
  expect(await container.read(slowProvider.future)).toBe('first');
  await nextTurn();
  expect(container.exists(slowProvider)).toBe(false);
});

test('nobody listening means nothing is computed', async () => {
  const { counterProvider, container, counter } = counterWorld();
  const build = vi.fn((value: number) => value);
  const idleProvider = provider((ref) => build(ref.watch(counterProvider)));
  const overIdleProvider = provider((ref) => ref.watch(idleProvider));
  // Reading is not listening, and neither is being watched by a provider that nobody listens to.
  // The change therefore reaches no body.
  container.read(overIdleProvider);
  counter.set(1);
  await nextTurn();
  expect(build).toHaveBeenCalledTimes(1);
});

test('an asynchronous state holder is one instance whose operations replace its state', async () => {
  class Names extends AsyncNotifier<string[]> {
    async build() {
      await Promise.resolve();
      return ['a'];
    }
    async add(name: string) {
      // Waits for the built list, so that the name is added to ["a"] and the build cannot finish
      // later and overwrite the addition.
      const names = await this.ref.read(namesProvider.future);
      this.state = this.state.map(() => [...names, name]);
    }
  }
  const namesProvider = asyncNotifierProvider(Names);
  const container = new ProviderContainer();
  const names = container.read(namesProvider.notifier);
  await names.add('b');
  expect(await container.read(namesProvider.future)).toEqual(['a', 'b']);
  // Runs `build` again, which drops the added "b", but on the same instance: the holder outlives
  // the runs of its provider.
  container.invalidate(namesProvider);
  expect(await container.read(namesProvider.future)).toEqual(['a']);
  expect(container.read(namesProvider.notifier)).toBe(names);
});

test('any provider can be replaced from outside, also the members of a family', () => {
  const clockProvider = provider(() => 1);
  const greetingProvider = family((name: string) => provider(() => `hello ${name}`));
  const container = new ProviderContainer({
    overrides: [
      override(
        clockProvider,
        provider(() => 2),
      ),
      overrideFamily(greetingProvider, (name) => provider(() => `salut ${name}`)),
    ],
  });
  expect(container.read(clockProvider)).toBe(2);
  expect(container.read(greetingProvider('Anna'))).toBe('salut Anna');
});

test('a state holder is replaced with its operations', () => {
  const counterProvider = notifierProvider(Counter);
  class FromFive extends Counter {
    override build() {
      return 5;
    }
  }
  const container = new ProviderContainer({
    overrides: [override(counterProvider, notifierProvider(FromFive))],
  });
  // Asked for by the original provider, yet it must be the holder that feeds the replacement: the
  // state starts at 5, and `set` shows in the next read.
  const counter = container.read(counterProvider.notifier);
  expect(container.read(counterProvider)).toBe(5);
  counter.set(6);
  expect(container.read(counterProvider)).toBe(6);
});

test('a provider that throws passes its error on and recovers with its source', () => {
  const { counterProvider, container, counter } = counterWorld();
  const strictProvider = provider((ref) => {
    // Watched before the throw, so the failed run still depends on the counter. The change to 3
    // makes both providers compute again and gives 4.
    const value = ref.watch(counterProvider);
    if (value === 0) throw new Error('zero');
    return value;
  });
  const nextProvider = provider((ref) => ref.watch(strictProvider) + 1);
  expect(() => container.read(nextProvider)).toThrow('zero');
  counter.set(3);
  expect(container.read(nextProvider)).toBe(4);
});
