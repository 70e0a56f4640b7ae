/*
 * Checks that a key press sets off the reading of old sources and guides, and that time alone
 * doesn't. The tests start with a panel and its guide, let hours pass on the world's clock, press,
 * and count the runs or the requests to the server. They mark out the limits from both sides: how
 * old something must be, how long the keys must rest, and how soon a failure is tried again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pressesProvider } from '../core/environment/presses.ts';
import { appNotificationsProvider } from '../core/notifications/app_notification_queue.ts';
import { epgRepositoryProvider } from '../live/epg/epg_repository.ts';
import { activeSourceMapProvider } from '../sources/progress/active_source_map.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { guideRefreshCoordinatorProvider } from './guides/guide_refresh_coordinator.ts';
import { refreshOnPressProvider } from './refresh_on_press.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const GUIDE = '/xmltv.php';
const PANEL = '/player_api.php';

let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld();
});
afterEach(() => world.end());

/** The app was started, and has read its panel and the guide of it. */
async function start(): Promise<void> {
  await world.addPanel('s1');
  // Some tests break the panel before the start, so a failed first reading must not end the test
  // here.
  await world.coordinator.syncNow('s1').catch(() => undefined);
  await world.providers.read(guideRefreshCoordinatorProvider).refreshAll();
  world.providers.listen(refreshOnPressProvider, () => undefined);
}

/** What was read since the start, once all that a press began has ended. */
async function reads(): Promise<{ runs: number; guides: number }> {
  await world.providers.read(sourcesNotifierProvider.future);
  await world.coordinator.idle();
  // It waits for its turn.
  await world.providers.read(guideRefreshCoordinatorProvider).refreshGuide('s1');
  // The guide call above isn't forced and adds no download while the guide is fresh. Otherwise the
  // count couldn't still be 1 two hours after the start.
  return { runs: world.runs(), guides: world.server.requestsTo(GUIDE).length };
}

async function press(thenMs = 10_000): Promise<void> {
  world.providers.read(pressesProvider).send();
  // Whoever listens hears of it after this step.
  await world.time.pass(0);
  // The default of ten seconds is long enough for a press to take effect. Tests that need the keys
  // to follow each other pass less.
  await world.time.pass(thenMs);
}

test('on a device that is never left, a press brings up to date what is old, and nothing else does', async () => {
  await start();
  const match = vi.spyOn(world.providers.read(epgRepositoryProvider), 'matchChannels');
  await world.time.pass(2 * HOUR_MS);
  await press();
  expect(world.server.requestsTo(GUIDE)).toHaveLength(1);
  expect(await reads()).toEqual({ runs: 1, guides: 1 });
  expect(match).not.toHaveBeenCalled();

  await world.time.pass(72 * HOUR_MS);
  // Three days without a press bring no run, however old the data is.
  expect(world.runs()).toBe(1);
  // While keys follow each other, a channel may just be opening.
  for (let key = 0; key < 5; key++) await press(5000);
  // Five presses 5 seconds apart span 25 seconds, but each one starts the wait anew. The following
  // 5 seconds make it 10 since the last press, and then the reading begins.
  expect(world.runs()).toBe(1);
  await world.time.pass(5000);
  expect(await reads()).toEqual({ runs: 2, guides: 2 });
  await vi.waitFor(() => expect(match).toHaveBeenCalled());
});

test('a panel that a press has opened a channel of is read when that has ended', async () => {
  await start();
  await world.time.pass(13 * HOUR_MS);
  const playing = world.providers.read(activeSourceMapProvider.notifier);
  // Stops at 8 seconds, before the wait has ended, so that playback starts between the press and
  // the reading.
  await press(8000);
  playing.setPlayerMainEntry('s1');
  await world.time.pass(30 * MINUTE_MS);
  expect([world.runs(), world.server.requestsTo(GUIDE).length]).toEqual([1, 1]);
  playing.clearPlayerMainEntry();
  // The press made half an hour ago still counts: no other follows, and the reading begins once
  // the player has let go of the source.
  await world.time.pass(5000);
  expect(await reads()).toEqual({ runs: 2, guides: 2 });
});

test('a source that failed for good is tried again by a press, once an hour and without another notice', async () => {
  const repair = world.server.disturb(PANEL, { answer: { status: 401 } });
  await start();
  await world.time.pass(30 * MINUTE_MS);
  await world.coordinator.idle();
  const notices = world.providers.read(appNotificationsProvider.notifier);
  const show = vi.spyOn(notices, 'show');
  const asked = () => world.server.requestsTo(PANEL).length;
  const askedAtStart = asked();
  await press();
  // Only about half an hour has gone by since the failure, so the press must not ask the panel
  // again.
  expect(asked()).toBe(askedAtStart);

  await world.time.pass(HOUR_MS);
  await press();
  await world.coordinator.idle();
  const askedOnce = asked();
  // One attempt may send several requests, so the count is only compared with the one before.
  expect(askedOnce).toBeGreaterThan(askedAtStart);
  await press(50 * MINUTE_MS);
  // A press right after the second attempt, and the 50 minutes that follow, bring no third.
  expect(asked()).toBe(askedOnce);
  expect(show).not.toHaveBeenCalled();

  repair();
  // Together with those 50 minutes this makes a full hour since the last attempt, so the next
  // press may try again, and now it succeeds.
  await world.time.pass(10 * MINUTE_MS);
  await press();
  await world.coordinator.idle();
  expect(await world.record('s1')).toMatchObject({ indexState: 'ready' });
});

test('what is left of a panel with one broken list is not read every hour', async () => {
  world.panel.lists.get_live_streams = '<html>';
  await start();
  // Passes the time minute by minute and lets the work of each end, so that attempts which follow
  // the first are already counted in runs.
  for (let minute = 0; minute < 20; minute++) {
    await world.time.pass(MINUTE_MS);
    await world.coordinator.idle();
  }
  const runs = world.runs();
  await world.time.pass(2 * HOUR_MS);
  await press();
  // Two hours are enough for a source that failed as a whole, but not for one that was read in
  // part. After twelve more hours a press brings exactly one new run.
  expect(await reads()).toMatchObject({ runs });
  await world.time.pass(12 * HOUR_MS);
  await press();
  expect(await reads()).toMatchObject({ runs: runs + 1 });
});

test('a guide that its server refused is asked for again after half a day', async () => {
  world.server.disturb(GUIDE, { answer: { status: 403 }, times: 1 });
  await start();
  await world.time.pass(11 * HOUR_MS);
  await press();
  // The refused request is itself the one counted here. At eleven hours a press adds none, and an
  // hour later, at twelve, it does.
  expect(await reads()).toMatchObject({ guides: 1 });
  await world.time.pass(HOUR_MS);
  await press();
  expect(await reads()).toMatchObject({ guides: 2 });
});
