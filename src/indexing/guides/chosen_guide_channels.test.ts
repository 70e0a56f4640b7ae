/*
 * Checks that a guide channel chosen by a person outlives a playlist whose stream addresses, and
 * with them the channel ids, differ at each reading. The setup serves such a playlist, stores two
 * programmes titled like their guide channels, and reads the playlist. The tests then bind or
 * unbind, read again, and compare what the channels show. The variable user decides whose choices
 * count, and world.queued holds what the backend is to be told.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type UserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { toEpgChannelRefs } from '../../live/epg/epg_channel_ref.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import {
  bindGuideChannel,
  unbindGuideChannel,
} from '../../live/epg/matching/bind_guide_channel.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import {
  type EpgBindingRepository,
  epgBindingRepositoryProvider,
} from '../../watch_state/epg_binding_repository.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';

const anna: UserScope = { accountId: 'a', profileId: 'anna' };
const ben: UserScope = { accountId: 'a', profileId: 'ben' };
const guideId = 'g';

let world: IndexingWorld;
let bindings: EpgBindingRepository;
let user: UserScope;
let reading: number;

beforeEach(async () => {
  // Set before the world is made, whose scope reader looks at this variable at each call. A test
  // changes the profile by assigning it, without a new world.
  user = anna;
  reading = 0;
  world = await createIndexingWorld([overrideValue(userScopeReaderProvider, async () => user)]);
  bindings = world.providers.read(epgBindingRepositoryProvider);
  // Each reading gives other addresses; only some of them end in a number.
  world.server.serve('/tokens', () => {
    // The first request yields /live/1/1.ts for News and /live/1/films.ts?token=1 for Films, the
    // second /live/2/1.ts and so on.
    reading++;
    const { origin } = world.server;
    const channel = (name: string, end: string) =>
      `#EXTINF:-1 group-title="All",${name}\n${origin}/live/${reading}/${end}\n`;
    return {
      body: `#EXTM3U\n${channel('News', '1.ts')}${channel('Films', `films.ts?token=${reading}`)}`,
    };
  });
  const configValues = { m3uUrl: `${world.server.origin}/tokens` };
  await world.addPanel('s1', { type: 'm3u', configValues });
  const database = await world.providers.read(epgRepositoryProvider).database();
  const { now } = world.time;
  // Each title equals its key, so the title a channel shows tells which guide channel it is bound
  // to. Both are on air from a millisecond ago until an hour from now.
  for (const key of ['one', 'two']) {
    await database.execute(
      `INSERT INTO epg_programs (guide_id, channel_key, title, start_ms, end_ms)
       VALUES (?, ?, ?, ?, ?)`,
      [guideId, key, key, now.getTime() - 1, now.getTime() + 3_600_000],
    );
  }
  await read();
});
afterEach(() => world.end());

const read = (): Promise<void> => world.coordinator.syncNow('s1', { force: true });

async function channelOf(name: string): Promise<LiveChannel> {
  // Asked for by name, since an id from an earlier reading no longer fits.
  const [channel] = await world.providers.read(liveCatalogDbProvider).channelsNamed('s1', [name]);
  return channel!;
}

/** What the channels show, by their names. */
async function shown(): Promise<Record<string, string | undefined>> {
  const channels = [await channelOf('News'), await channelOf('Films')];
  const found = await world.providers
    .read(epgRepositoryProvider)
    .nowNextForChannels(toEpgChannelRefs(channels), [{ id: guideId }], world.time.now);
  const titles = channels.map(({ id, name }) => [name, found.get(id)?.current?.title]);
  return Object.fromEntries(titles) as Record<string, string | undefined>;
}

const choose = async (name: string, channelKey: string): Promise<void> => {
  // A second passes so that two choices don't bear the same time, as the latest one counts.
  await world.time.pass(1000);
  await bindGuideChannel(world.providers, await channelOf(name), { guideId, channelKey });
};

test('a chosen guide channel stays when its playlist gets other addresses', async () => {
  await choose('News', 'one');
  await choose('Films', 'two');
  // Earlier versions and other devices keep no name.
  user = ben;
  const { id: channelId } = await channelOf('Films');
  await bindings.setBinding({ channelId, guideId, guideChannelKey: 'one', sourceId: 's1' });
  // The loop assigns the shared user and leaves it at ben, so the next check shows his choices and
  // not those of anna.
  for (user of [anna, ben]) await read();
  expect(await shown()).toEqual({ News: undefined, Films: 'one' });
  user = anna;
  expect(await shown()).toEqual({ News: 'one', Films: 'two' });
  // The backend sends back what it was told.
  const stored = await bindings.listStored(anna);
  await bindings.store(
    anna,
    stored.map((binding) => ({ ...binding, channelName: undefined, groupName: undefined })),
    [],
  );
  await read();
  expect(await shown()).toEqual({ News: 'one', Films: 'two' });
});

test('a new choice, and going back to the automatic one, end what was chosen under other addresses', async () => {
  await choose('Films', 'one');
  const first = await channelOf('Films');
  await read();
  world.queued.length = 0;
  await choose('Films', 'two');
  const second = await channelOf('Films');
  const told = () =>
    world.queued.map(({ action, identity }) => [action, identity.values.channel_id]);
  // The old choice was stored under the id of the reading before, so the new one must also delete
  // that, or it could come back.
  expect(told()).toEqual([
    ['put', second.id],
    ['delete', first.id],
  ]);
  await read();
  expect(await shown()).toEqual({ News: undefined, Films: 'two' });

  world.queued.length = 0;
  // Its sheet may have been open since before the reading.
  await unbindGuideChannel(world.providers, second);
  expect(told()).toEqual([['delete', second.id]]);
  await read();
  expect(await shown()).toEqual({ News: undefined, Films: undefined });
});

test('of choices that came from several devices the latest counts', async () => {
  const device = (number: number, guideChannelKey: string, minute: number) => ({
    channelId: `s1:m3u_${world.server.origin}/live/${number}/1.ts`,
    guideId,
    guideChannelKey,
    sourceId: 's1',
    updatedAt: new Date(world.time.now.getTime() + minute * 60_000),
  });
  // Both ids end in 1.ts like that of News, and neither binding has a name. The choice of two is
  // listed first but is a minute later than that of one, so it wins.
  await bindings.store(anna, [device(70, 'two', 2), device(80, 'one', 1)], []);
  expect(await shown()).toEqual({ News: 'two', Films: undefined });
  // Must end both: were only the later one gone, the title one would show.
  await unbindGuideChannel(world.providers, await channelOf('News'));
  expect(await shown()).toEqual({ News: undefined, Films: undefined });
});
