/*
 * Checks the providers that depend on time, chance and the network, without a real clock or
 * device. Each test puts its own time or host into a `ProviderContainer` through overrides, then
 * moves things on by hand and compares what listeners saw. Nothing falls due until `pass` is
 * called, so limits can be tested to the millisecond. The order of the calls is part of each test,
 * since listening, passing time and stopping are what start and end the timers.
 */
import { expect, test, vi } from 'vitest';
import type { NetworkKind } from '../../platform/host/device.ts';
import type { Host } from '../../platform/host/host.ts';
import {
  override,
  overrideValue,
  provider,
  ProviderContainer,
  streamProvider,
} from '../../platform/providers/providers.ts';
import { cacheProviderFor } from './cache_provider_for.ts';
import { connectivityProvider } from './connectivity.ts';
import { hostProvider } from './host_provider.ts';
import { minuteClockProvider } from './minute_clock.ts';
import { Retries } from './retries.ts';
import { sessionRandomSeedProvider } from './session_random_seed.ts';
import { FakeTime } from './testing/fake_time.ts';

const nobody = () => undefined;

test('a cached provider outlives its last listener for the given time, and not longer', async () => {
  const time = new FakeTime();
  const container = new ProviderContainer({ overrides: time.overrides });
  const build = vi.fn();
  const cachedProvider = provider(
    (ref) => {
      cacheProviderFor(ref, 120_000);
      build();
    },
    { auto: true },
  );
  // The listener leaves at once, which starts the first 120 seconds. The next one comes after 100,
  // so that timer has to be cancelled, or the provider would go during the 600 seconds that
  // follow.
  container.listen(cachedProvider, nobody)();
  await time.pass(100_000);
  const stop = container.listen(cachedProvider, nobody);
  await time.pass(600_000);
  stop();
  // The time counts afresh from this `stop`: one millisecond before its end the provider still
  // exists, and `build` has run just once.
  await time.pass(119_999);
  expect(container.exists(cachedProvider)).toBe(true);
  expect(build).toHaveBeenCalledTimes(1);
  await time.pass(1);
  expect(container.exists(cachedProvider)).toBe(false);
});

test('the minute clock tells the time at once and then every minute', async () => {
  const time = new FakeTime('2026-12-24T20:00:30Z');
  const container = new ProviderContainer({ overrides: time.overrides });
  const seen: (string | undefined)[] = [];
  container.listen(minuteClockProvider, ({ value }) => seen.push(value?.toISOString()), {
    immediate: true,
  });
  // The clock looks every second but tells only once a full 60 seconds have passed, so the times
  // keep the 30 seconds of the start.
  await time.pass(120_000);
  expect(seen).toEqual([
    '2026-12-24T20:00:30.000Z',
    '2026-12-24T20:01:30.000Z',
    '2026-12-24T20:02:30.000Z',
  ]);
});

test('the minute clock is right a second after standby, and after a clock was set back', async () => {
  const time = new FakeTime();
  const container = new ProviderContainer({ overrides: time.overrides });
  container.listen(minuteClockProvider, nobody);
  // First the time jumps ahead, then back. The timer shifts with it and stays one second away; the
  // negative difference must count as a passed minute too.
  for (const hours of [8, -8]) {
    time.standBy(hours * 3_600_000);
    await time.pass(1000);
    expect(container.read(minuteClockProvider).value).toEqual(time.now);
  }
});

test('each run of the app has one random seed', () => {
  const time = new FakeTime();
  // Both containers share one unmoving clock, so only the random part can make the seeds differ.
  const seeds = [1, 2].map(() => {
    const container = new ProviderContainer({ overrides: time.overrides });
    expect(container.read(sessionRandomSeedProvider)).toBe(
      container.read(sessionRandomSeedProvider),
    );
    return container.read(sessionRandomSeedProvider);
  });
  expect(seeds[0]).not.toBe(seeds[1]);
  expect(seeds.every(Number.isSafeInteger)).toBe(true);
});

test('a change of networks is not undone by the late answer about the first ones', async () => {
  let answer: (networks: NetworkKind[]) => void = nobody;
  const first = new Promise<NetworkKind[]>((resolve) => (answer = resolve));
  let change: (networks: NetworkKind[]) => void = nobody;
  const stop = vi.fn();
  const host = {
    device: { networks: () => first },
    listen: (_: string, listener: typeof change) => {
      change = listener;
      return stop;
    },
  } as unknown as Host;
  const container = new ProviderContainer({
    overrides: [overrideValue(hostProvider, host)],
  });
  const current = container.read(connectivityProvider.future);
  // The change comes before the first answer, so the provider must drop `wifi` when that arrives.
  change(['none']);
  answer(['wifi']);
  expect(await current).toEqual(['none']);
  // The provider awaited this promise earlier, so its late answer has been dealt with before the
  // value is read again.
  await first;
  expect(container.read(connectivityProvider).value).toEqual(['none']);
  container.dispose();
  expect(stop).toHaveBeenCalled();
});

test('what fails is tried again after ever longer pauses, soon on another network, and for listeners only', async () => {
  const time = new FakeTime();
  let change: (networks: NetworkKind[]) => void = nobody;
  const networks = streamProvider<readonly NetworkKind[]>((_, emit) => {
    change = emit;
    // A first value is needed: `Retries` passes over a change that has no value before it.
    emit(['none']);
  });
  const container = new ProviderContainer({
    overrides: [...time.overrides, override(connectivityProvider, networks)],
  });
  const triedAt: number[] = [];
  const start = Number(time.now);
  const retries = new Retries(60_000);
  const failingProvider = provider((ref) => {
    triedAt.push((Number(time.now) - start) / 1000);
    retries.planNext(ref);
  });
  const stop = container.listen(failingProvider, nobody);
  await time.pass(20_000);
  container.invalidate(failingProvider);
  // No time passes here; promises settle, so the reload by hand is noted at 20.
  await time.pass(0);
  await time.pass(155_000);
  change(['wifi']);
  await time.pass(0);
  await time.pass(20_000);
  // After 15 the pause is 30, and the reload at 20 leaves it so: 50. Then it is 60, the longest:
  // 110 and 170. The new network at 175 resets it to 15: 190.
  expect(triedAt).toEqual([0, 15, 20, 50, 110, 170, 175, 190]);
  stop();
  await time.pass(600_000);
  expect(triedAt).toHaveLength(8);
  container.read(failingProvider);
  expect(triedAt).toHaveLength(9);
});
