import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { guideRefreshCoordinatorProvider } from './guides/guide_refresh_coordinator.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

/** Read slowly, it takes longer than a test may. */
const MUCH = '# nothing of interest\n'.repeat(60_000);
const PLAYLIST = `#EXTM3U\n#EXTINF:-1,One\nhttp://tv.test/1\n${MUCH}`;
const GUIDE = `<tv><channel id="1"><display-name>One</display-name></channel><!--${MUCH}--></tv>`;

let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld();
});
afterEach(() => world.end());

async function readSource(): Promise<void> {
  await world.addPlaylist('s1', []);
  world.server.disturb('/s1.m3u', { answer: { body: PLAYLIST } });
  await world.coordinator.syncNow('s1');
}

async function readGuide(): Promise<void> {
  await world.addPanel('s1');
  world.server.disturb('/xmltv.php', { answer: { body: GUIDE } });
  await world.providers.read(guideRefreshCoordinatorProvider).refreshGuide('s1');
}

test.each([
  ['source', readSource],
  ['guide', readGuide],
])('a %s leaves the line to what plays until that has enough', async (_, read) => {
  const lacksData = vi.spyOn(world.host.media, 'lacksData').mockResolvedValue(true);
  const hasEnded = vi.fn();
  const reading = read().then(hasEnded);
  // It waits between the questions.
  await vi.waitFor(() => expect(lacksData.mock.calls.length).toBeGreaterThan(3), 10_000);
  expect(hasEnded).not.toHaveBeenCalled();
  lacksData.mockResolvedValue(false);
  await reading;
});
