import { beforeEach, expect, test, vi } from 'vitest';
import {
  type PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../account/leases/playback_lease_notifier.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { requestFor } from '../testing/player_stage.ts';
import { PlaybackLeaseHolder } from './playback_lease_holder.ts';

const steps: string[] = [];
const leases = {
  beginMainPlayback: vi.fn<PlaybackLeaseNotifier['beginMainPlayback']>(),
  releaseMainPlayback: async ({ pauseOnly = false } = {}) =>
    void steps.push(pauseOnly ? 'move on' : 'give back'),
};
let holder: PlaybackLeaseHolder;

beforeEach(() => {
  steps.length = 0;
  leases.beginMainPlayback.mockImplementation(async ({ sourceId }) => {
    steps.push(`ask for ${sourceId}`);
    // The viewer leaves while the lease for b is still being asked for, which makes it come too
    // late.
    if (sourceId === 'b') holder.leave();
    return true;
  });
  const lease = leases as unknown as PlaybackLeaseNotifier;
  holder = new PlaybackLeaseHolder(
    new ProviderContainer({ overrides: [overrideValue(playbackLeaseProvider.notifier, lease)] }),
  );
});

const moveTo = (sourceId: string) => holder.move(requestFor('film.mkv', { sourceId }));

test('leases follow each other, and one that comes too late is given back', async () => {
  // All three moves start at once, yet their steps do not mix. The lease for b is given back, and
  // c is never asked for.
  await Promise.all(['a', 'b', 'c'].map(moveTo));
  expect(steps).toEqual(['move on', 'ask for a', 'move on', 'ask for b', 'give back']);
});

test('what rests keeps no lease, whatever was asked for before', async () => {
  const moved = moveTo('a');
  // Not waited for, so it falls into the running move. The middle "move on" is its own; the other
  // two belong to a and c.
  holder.rest();
  await moved;
  await moveTo('c');
  expect(steps).toEqual(['move on', 'ask for a', 'move on', 'move on', 'ask for c']);
});

test('only another device that plays stops the player', async () => {
  // An ordinary failure is swallowed and the move succeeds; a conflict reaches the caller.
  leases.beginMainPlayback.mockRejectedValueOnce(new Error('INTERNAL_ERROR'));
  await moveTo('a');
  leases.beginMainPlayback.mockRejectedValueOnce(new PlaybackConflictException('Busy'));
  await expect(moveTo('b')).rejects.toThrow('Busy');
});
