/*
 * Checks which network kinds follow from interface names and addresses, and that the watcher tells
 * only changes. Fake timers let its minutes pass at once.
 */
import type { NetworkInterfaceInfo } from 'node:os';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { NetworkKind } from '../../src/platform/host/device.ts';
import { readNetworks, watchNetworks } from './networks.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The cast is enough because only these two fields are read.
 */
function up(address: string, internal = false): NetworkInterfaceInfo[] {
  return [{ address, internal } as NetworkInterfaceInfo];
}

// In the third row two wired interfaces give one "ethernet", and the kinds come sorted. Link-local
// addresses count as no network.
test.each([
  [{ lo: up('127.0.0.1', true) }, ['none']],
  [{ lo: up('127.0.0.1', true), wlp3s0: up('192.168.1.4') }, ['wifi']],
  [{ enp0s3: up('10.0.0.2'), eth1: up('10.0.1.2'), wg0: up('10.9.0.1') }, ['ethernet', 'vpn']],
  [{ docker0: up('172.17.0.1'), podman0: up('10.88.0.1') }, ['none']],
  [{ eth0: up('fe80::1') }, ['none']],
  [{ eth0: up('169.254.7.7') }, ['none']],
  [{ 'Wi-Fi': up('10.0.0.2') }, ['wifi']],
])('%j is %j', (interfaces, kinds) => {
  expect(readNetworks(interfaces)).toEqual(kinds);
});

test('only changes are told, and none after the end', () => {
  let networks: NetworkKind[] = ['wifi'];
  const listener = vi.fn<(networks: NetworkKind[]) => void>();
  const stop = watchNetworks(listener, () => networks);
  vi.advanceTimersByTime(60_000);
  expect(listener).not.toHaveBeenCalled();
  networks = ['none'];
  // At one look every 3000 ms a minute holds twenty, but only the first differs from the one
  // before.
  vi.advanceTimersByTime(60_000);
  expect(listener).toHaveBeenCalledExactlyOnceWith(['none']);
  stop();
  networks = ['wifi'];
  vi.advanceTimersByTime(60_000);
  expect(listener).toHaveBeenCalledOnce();
});
