/*
 * Fills a temporary guide and measures the lookup of now and next in two ways. First, new
 * repositories are asked for a long list while the tasks of the event loop are watched; then one
 * repository is asked for the same short list again and again, in turns with a bare query on the
 * database. The guide has to be filled before both. The clock stands still, so each round asks
 * about the same moment.
 */
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import type { EpgChannelRef } from '../src/live/epg/epg_channel_ref.ts';
import { EpgRepository } from '../src/live/epg/epg_repository.ts';
import { startTemporaryHost } from '../test/temporary_host.ts';
import type { Measurement } from '../tools/measurement.ts';
import { watchTasks } from './watch_tasks.ts';

const GUIDE_CHANNELS = 10_000;
const PROGRAMMES_OF_CHANNEL = 50;
const LISTED_CHANNELS = 2000;
/** As many as a list asks for. */
const SEEN_CHANNELS = 300;
const ROUNDS = 10;

/** The next six programmes of each channel. */
const BARE_QUERY = `SELECT * FROM (
    SELECT *, ROW_NUMBER() OVER (PARTITION BY channel_key ORDER BY start_ms) AS place
    FROM epg_programs
    WHERE guide_id = 'guide' AND end_ms > ? AND channel_key IN (SELECT value FROM json_each(?))
  ) WHERE place <= 6 ORDER BY channel_key, start_ms`;

const now = new Date('2026-03-05T20:00:00Z');

/** Whether the app stays awake while a long list gets its first programmes, and how soon a known list has them. */
export async function measure(): Promise<Measurement[]> {
  const { host, end } = await startTemporaryHost();
  const supportPath = async (): Promise<string> => (await host.files.folders()).support;
  const openGuides = () =>
    new EpgRepository({ host, http: host.http, supportPath, clock: () => now });
  const tasks: number[] = [];
  let known = Infinity;
  let bare = Infinity;
  try {
    await fill(openGuides());
    // The best of some rounds: other programs hold up the loop too.
    for (let round = 0; round < ROUNDS; round++) {
      // A new repository for each round, so that nothing an earlier one holds in itself makes this
      // one quicker.
      const guides = openGuides();
      const watch = watchTasks();
      const shown = await guides.nowNextForChannels(listedChannels(), [{ id: 'guide' }]);
      tasks.push(watch.end());
      // A lookup that finds little would look quick. Only 667 of the 2,000 channels name their
      // guide channel, so 1,000 can't be reached without matches by name.
      if (shown.size < LISTED_CHANNELS / 2) throw new Error('The programmes were not found.');
    }
    const guides = openGuides();
    const database = new Sqlite(join(await supportPath(), 'orvy_epg', 'epg.db'));
    const statement = database.prepare(BARE_QUERY);
    const seen = listedChannels().filter(({ epgChannelId }) => epgChannelId);
    const asked = seen.slice(0, SEEN_CHANNELS);
    // The bare query gets the guide's own keys and has nothing to match.
    const keys = JSON.stringify(asked.map(({ epgChannelId }) => epgChannelId));
    const ask = () => guides.nowNextForChannels(asked, [{ id: 'guide' }]);
    // This first call isn't timed: it lets the repository match the channels, so the rounds below
    // measure a list that it knows.
    if ((await ask()).size < SEEN_CHANNELS) throw new Error('The programmes were not found.');
    for (let round = 0; round < ROUNDS; round++) {
      // Both are timed in each round, and the best of each counts: 6 ms against 2 ms would be 3
      // times, the limit.
      bare = Math.min(bare, await time(async () => statement.all(now.getTime(), keys)));
      known = Math.min(known, await time(ask));
    }
    database.close();
  } finally {
    await end();
  }
  return [
    {
      name: "Longest task of the app's event loop for the first now and next of 2,000 channels",
      value: Math.min(...tasks),
      unit: 'ms',
      atMost: 50,
    },
    {
      name: 'Now and next of 300 channels that were matched before, against the bare query',
      value: known / bare,
      unit: 'times',
      atMost: 3,
    },
  ];
}

async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** Some name their guide channel, some are only called like it, and some have none. */
function listedChannels(): EpgChannelRef[] {
  // Channel 3 names "channel9.example", channel 1 is only called "Sport 3", and channel 5, "perdue
  // 5", has neither an id nor a namesake in the guide.
  return Array.from({ length: LISTED_CHANNELS }, (_, index) => ({
    channelId: `s1:${index}`,
    sourceId: 's1',
    name: `FR: Chaîne ${index % 5 ? `Sport ${index * 3}` : `perdue ${index}`} FHD`,
    epgChannelId: index % 3 ? undefined : `channel${index * 3}.example`,
  }));
}

async function fill(guides: EpgRepository): Promise<void> {
  const database = await guides.database();
  // The limits are what ends the recursion; without them both tables would grow on and on.
  const counted = (count: number): string => `WITH RECURSIVE
    channels(channel) AS (SELECT 0 UNION ALL SELECT channel + 1 FROM channels LIMIT ${GUIDE_CHANNELS}),
    hours(hour) AS (SELECT 0 UNION ALL SELECT hour + 1 FROM hours LIMIT ${count})`;
  await database.execute(
    `INSERT INTO epg_channels (guide_id, channel_id, display_names) ${counted(1)}
     SELECT 'guide', 'channel' || channel || '.example', 'Chaîne Sport ' || channel FROM channels`,
  );
  // Each channel gets 50 programmes of an hour, 500,000 rows in all. The first starts 2.5 hours
  // before now, so two are over, the third is half through, and 47 are still to come.
  await database.execute(
    `INSERT INTO epg_programs ${counted(PROGRAMMES_OF_CHANNEL)}
     SELECT 'guide', 'channel' || channel || '.example', 'Le phare, ' || hour, ?, 'Série', NULL, '-10',
       ? + hour * 3600000, ? + (hour + 1) * 3600000
     FROM channels, hours`,
    ['Au bout de la jetée. '.repeat(15), now.getTime() - 9e6, now.getTime() - 9e6],
  );
}
