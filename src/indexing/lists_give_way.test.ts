/*
 * Checks that reading a playlist or a guide pauses for playback that lacks data. Each case serves
 * a body too long to come in one piece and counts how often the reading asks the host's media
 * whether data is lacking.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { guideRefreshCoordinatorProvider } from './guides/guide_refresh_coordinator.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

/** More than comes at once. */
const MUCH = '# nothing of interest\n'.repeat(6000);
/**
 * The filler is 22 characters 6000 times, so 132,000, in lines that hold no entry.
 */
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
])('a %s leaves the line to what plays', async (_, read) => {
  const lacksData = vi.spyOn(world.host.media, 'lacksData').mockResolvedValue(false);
  // Four looks find a lack; those after them get false, so the reading can reach its end.
  for (let look = 0; look < 4; look++) lacksData.mockResolvedValueOnce(true);
  await read();
  // Only a little comes between two looks.
  expect(lacksData.mock.calls.length).toBeGreaterThan(4);
});
