/*
 * Tests the event stream from end to end: devices listen through the provider, and the fake
 * backend counts requests and open streams. Real waiting is done with `vi.waitFor`, while the
 * pauses between connections pass only in the device's own fake time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { syncEventListenerProvider } from './sync_event_listener.ts';
import { reconnectDelay } from './sync_event_stream.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

const EVENTS = '/v1/sync/events';

let world: SyncWorld;
beforeEach(async () => {
  world = await createSyncWorld();
});
afterEach(() => world.end());

/**
 * Counts the requests made so far, whereas `open` counts the streams that are open now.
 */
const connections = () => world.backend.server.requestsTo(EVENTS).length;
const open = () =>
  world.backend.sessions
    .of(world.backend.account)
    .reduce((count, { streams }) => count + streams, 0);

async function startListening(): Promise<SyncDevice> {
  const device = await world.startDevice();
  device.app.listen(syncEventListenerProvider, () => undefined);
  await vi.waitFor(() => expect(connections()).toBeGreaterThan(0));
  return device;
}

test('a favourite of one device is on the other at once', async () => {
  const other = await startListening();
  // The stream must be open before the other device changes something, or the bump could be
  // missed.
  await vi.waitFor(() => expect(open()).toBe(1));
  const device = await world.startDevice();
  await device.app.read(favoritesRepositoryProvider).toggle(favoriteOf('603'));
  const favorites = other.app.read(favoritesRepositoryProvider);
  // No time passes for the device: nothing but the stream can tell it.
  await vi.waitFor(async () => expect(await favorites.isFavorite(favoriteOf('603'))).toBe(true));
});

// The ceiling doubles from 2 s: the fifth is 2 s × 16 = 32 s. The ninth would be 512 s and is cut
// to 300 s.
test.each([
  [1, 2000],
  [2, 4000],
  [5, 32_000],
  [9, 300_000],
  [90, 300_000],
])('reconnect %i comes after %i ms at most', (attempt, ceilingMs) => {
  expect(reconnectDelay(attempt, () => 1 - Number.EPSILON)).toBe(ceilingMs);
  expect(reconnectDelay(attempt, () => 0)).toBe(0);
});

test('a stream that ends is opened again, later each time until it tells something', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(1 - Number.EPSILON);
  // None of these lines is a bump: two carry no data, two can't be parsed, one has another type
  // and one lacks `seq`. So the attempts go on counting, and the pauses double up to 16 s.
  const lines = [
    ': hello',
    'event: bump',
    'data:',
    'data: {"type":"ping","seq":1}',
    'data: {"type":"bump"}',
    'data: no json',
  ].join('\n');
  const works = world.backend.server.disturb(EVENTS, { answer: { body: lines } });
  const { core } = await startListening();
  for (const delayMs of [2000, 4000, 8000]) {
    await vi.waitFor(() => expect(core.time.delaysMs).toContain(delayMs));
    await core.time.pass(delayMs);
  }
  await vi.waitFor(() => expect(core.time.delaysMs).toContain(16_000));
  works();
  // The first line is a valid bump and sets the attempts back to zero. The second has a text as
  // `seq`, which breaks off the connection, so the next pause is 2 s again and not 32 s.
  const bump = { body: 'data: {"type":"bump","seq":42}\r\ndata: {"type":"bump","seq":"43"}\n' };
  world.backend.server.disturb(EVENTS, { answer: bump });
  await core.time.pass(16_000);
  await vi.waitFor(() => expect(core.time.delaysMs).toContain(2000));
  vi.restoreAllMocks();
});

test('the stream follows the profile, and ends with the session', async () => {
  const device = await startListening();
  await device.openProfile('ben');
  // One connection for each profile; the next check shows that the first was closed.
  await vi.waitFor(() => expect(connections()).toBe(2));
  await vi.waitFor(() => expect(open()).toBe(1));
  await device.app.read(accountSessionProvider.notifier).signOut();
  await vi.waitFor(() => expect(open()).toBe(0));
  // Twice the longest pause, so a reconnect still planned after signing out would show.
  await device.core.time.pass(600_000);
  expect(connections()).toBe(2);
});
