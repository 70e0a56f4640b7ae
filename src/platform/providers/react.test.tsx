/*
 * Renders small views against real containers and checks what they show, how often they draw and
 * how long their providers live. Changes go through the state holder, and the view follows by its
 * subscription. `act` lets React finish its work before a check, except where the gap between
 * drawing and listening is itself the subject.
 */
import { StrictMode, act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import {
  Notifier,
  ProviderContainer,
  asyncProvider,
  notifierProvider,
  provider,
} from './providers.ts';
import { ProviderScope, useProvider, useProviders } from './react.tsx';

class Person extends Notifier<{ name: string; age: number }> {
  build() {
    return { name: 'Anna', age: 30 };
  }
  birthday() {
    this.state = { ...this.state, age: this.state.age + 1 };
  }
  rename(name: string) {
    this.state = { ...this.state, name };
  }
}
/**
 * Shared by the tests, but the state lives in each container, so every test starts with Anna, aged
 * 30.
 */
const personProvider = notifierProvider(Person);

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

async function show(view: React.ReactNode) {
  const container = new ProviderContainer();
  const element = document.createElement('div');
  const root = createRoot(element);
  await act(async () => root.render(<ProviderScope container={container}>{view}</ProviderScope>));
  return { container, element, root };
}

test('a view redraws when the part that it shows changed, and only then', async () => {
  const drawn = vi.fn();
  function Name() {
    // Splitting makes a new array at each call. The birthday leaves the letters equal, so the
    // earlier array is kept and no redraw follows.
    const letters = useProvider(personProvider, (person) => person.name.split(''));
    const person = useProviders().read(personProvider.notifier);
    drawn();
    return <button onClick={() => person.rename('Bob')}>{letters.join('.')}</button>;
  }
  const { container, element } = await show(<Name />);
  await act(async () => container.read(personProvider.notifier).birthday());
  expect(drawn).toHaveBeenCalledTimes(1);
  await act(async () => element.querySelector('button')!.click());
  expect(element.textContent).toBe('B.o.b');
  expect(drawn).toHaveBeenCalledTimes(2);
});

test('a view that is slow to begin listening goes on with a provider that ended meanwhile', async () => {
  const ageProvider = provider((ref) => ref.watch(personProvider, (person) => person.age), {
    auto: true,
  });
  function Age() {
    return useProvider(ageProvider);
  }
  const container = new ProviderContainer();
  const element = document.createElement('div');
  // Timers fire as microtasks here, so whatever waits on one is over before the view begins to
  // listen.
  const timeouts = vi.spyOn(globalThis, 'setTimeout').mockImplementation((work) => {
    queueMicrotask(work);
    return 0 as never;
  });
  // `act` would leave no time between drawing and listening.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  createRoot(element).render(
    <ProviderScope container={container}>
      <Age />
    </ProviderScope>,
  );
  await expect.poll(() => element.textContent).toBe('30');
  container.read(personProvider.notifier).birthday();
  await expect.poll(() => element.textContent).toBe('31');
  // The next test needs real timers and the `act` flag again.
  timeouts.mockRestore();
  vi.unstubAllGlobals();
});

test('a provider that lives only while it is shown is computed once, also in strict mode', async () => {
  const load = vi.fn(async () => 'here');
  const textProvider = asyncProvider(load, { auto: true });
  function Text() {
    return useProvider(textProvider).value ?? '…';
  }
  // Strict mode draws twice and subscribes, leaves and subscribes again. The provider must survive
  // that gap, or `load` would run twice.
  const { container, element, root } = await show(
    <StrictMode>
      <Text />
    </StrictMode>,
  );
  expect(element.textContent).toBe('here');
  expect(load).toHaveBeenCalledTimes(1);
  await act(async () => root.unmount());
  // The end may come some time after unmounting, so the check repeats for up to three seconds.
  await vi.waitFor(() => expect(container.exists(textProvider)).toBe(false), 3000);
});
