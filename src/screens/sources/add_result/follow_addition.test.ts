/*
 * Follows added sources from the check to the finished index, in a world with its own server,
 * records and time. Most scenarios disturb the server, look at the outcome, and then let it
 * recover to see whether the source still comes into use. Each test gets a new world, so neither
 * sources nor counted requests carry over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { panelLists } from '../../../../test/world/xtream/panel_lists.ts';
import { addM3uSource, addXtreamSource } from '../../../indexing/editing/add_source.ts';
import {
  createIndexingWorld,
  type IndexingWorld,
} from '../../../indexing/testing/indexing_world.ts';
import { SourceAddResultArgs } from '../source_add_result_args.ts';
import { followAddition, retryValidation, waitForIndex } from './follow_addition.ts';

let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld();
});
afterEach(() => world.end());

/**
 * An answer that makes the check fail with SERVER_ERROR for as long as the disturbance lasts.
 */
const trouble = { answer: { status: 503 } };

test('an addition is followed from its check to its counts', async () => {
  const typed = { ...world.panel.config, name: 'Panel' };
  // Not awaited, because followAddition has to take over a save that is still under way.
  const pendingSave = addXtreamSource(world.providers, typed, { id: 'home' });
  const args = new SourceAddResultArgs('xtream', { pendingSave });
  expect(await followAddition(world.providers, 'home', args)).toEqual({
    outcome: 'success',
    channelCount: panelLists.get_live_streams.length,
    movieCount: 4,
    seriesCount: 1,
    singleDevice: true,
  });
  expect(world.runs()).toBe(2);
});

test('a source that failed its check is in use once it answers', async () => {
  world.setPlaylist('list', ['One', 'Two']);
  const recover = world.server.disturb('/list.m3u', trouble);
  const typed = { playlistUrl: `${world.server.origin}/list.m3u`, name: '' };
  const pendingSave = addM3uSource(world.providers, typed, { id: 'list' });
  const args = new SourceAddResultArgs('m3u', { pendingSave });
  const failure = { outcome: 'validationFailed', errorCode: 'SERVER_ERROR' };
  expect(await followAddition(world.providers, 'list', args)).toMatchObject(failure);
  // The server is still disturbed, so a retry has to report the same failure and not a success.
  expect(await retryValidation(world.providers, 'list')).toMatchObject(failure);
  recover();
  // Requests are counted from here, which leaves out those of the two failed checks.
  const asked = world.server.requests.length;
  expect(await retryValidation(world.providers, 'list')).toMatchObject({
    outcome: 'success',
    channelCount: 2,
  });
  expect(await world.record('list')).toMatchObject({ isActive: true, indexState: 'ready' });
  // Once by the check, once by the index.
  expect(world.server.requests.length - asked).toBe(2);
});

test('nobody waits longer than a minute for an index', async () => {
  await world.addPanel('slow');
  const recover = world.server.disturb('/player_api.php', { delayMs: 500 });
  const waiting = waitForIndex(world.providers, 'slow');
  // Time moves only after a request has reached the server, so the minute passes during a reading
  // that has begun.
  await vi.waitFor(() => expect(world.server.requests.length).toBeGreaterThan(0));
  await world.time.pass(60_000);
  expect(await waiting).toEqual({ outcome: 'timeout' });
  recover();
  // Running out of time ends the waiting and not the indexing. Once the coordinator is idle, a
  // second wait finds the finished index.
  await world.coordinator.idle();
  expect(await waitForIndex(world.providers, 'slow')).toMatchObject({ outcome: 'success' });
});

test('what fails by itself is told, and a source that is gone is no success', async () => {
  // Rejects without an error code, so the outcome carries the message as its detail and no
  // errorCode.
  const pendingSave = Promise.reject(new Error('disk full'));
  const args = new SourceAddResultArgs('m3u', { pendingSave });
  expect(await followAddition(world.providers, 'none', args)).toEqual({
    outcome: 'validationFailed',
    errorDetail: 'disk full',
  });
  expect(await retryValidation(world.providers, 'none')).toEqual({
    outcome: 'validationFailed',
    errorDetail: 'SOURCE_NOT_FOUND',
  });
  // Time is not moved here, so the answer comes without a minute of waiting when there is no such
  // source.
  expect(await waitForIndex(world.providers, 'none')).toEqual({ outcome: 'timeout' });
});
