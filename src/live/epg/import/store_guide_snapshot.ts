import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlValue } from '../../../platform/host/databases.ts';
import type { Host } from '../../../platform/host/host.ts';
import { deleteGuideRows } from '../database/delete_guide_rows.ts';
import { openGuideDatabaseInJob } from '../database/guide_database.ts';
import type { GuideChannelEntry, GuideProgramme, GuideSnapshot } from '../xmltv/guide_snapshot.ts';
import { withoutPassword } from './guide_address.ts';
import { EpgEmptySnapshotException } from './guide_errors.ts';
import type { GuideJobRequest } from './guide_job.ts';

const BATCH_SIZE = 500;

const INSERT_CHANNEL =
  'INSERT INTO epg_channels (guide_id, channel_id, display_names) VALUES (?, ?, ?)';
const INSERT_PROGRAMME = `INSERT INTO epg_programs
  (guide_id, channel_key, title, description, genre, episode, rating, start_ms, end_ms)
  VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`;
const INSERT_META = `INSERT INTO epg_meta
  (guide_id, updated_at_utc, channel_count, program_count, dropped_count, fetched_url,
   last_attempt_at_utc, last_error)
  VALUES (?, ?, ?, ?, ?, ?, ?, NULL)`;

type Place = Pick<GuideJobRequest, 'guideId' | 'address' | 'databasePath'>;

/** Replaces all that is stored of a guide. Until it has ended, readers see what was there before. */
export async function storeGuideSnapshot(
  host: Pick<Host, 'databases'>,
  place: Place,
  snapshot: GuideSnapshot,
): Promise<void> {
  if (snapshot.channels.length === 0) throw new EpgEmptySnapshotException();
  const database = await openGuideDatabaseInJob(host, place.databasePath);
  try {
    await database.transaction((transaction) => storeGuideRows(transaction, place, snapshot));
  } finally {
    await database.close();
  }
}

async function storeGuideRows(
  transaction: SqlSession,
  { guideId, address }: Place,
  { fetchedAt, channels, programmes, droppedCount }: GuideSnapshot,
): Promise<void> {
  await deleteGuideRows(transaction, guideId);
  const namesById = mergeChannels(channels);
  await insertAll(transaction, INSERT_CHANNEL, [...namesById], ([channelId, names]) => [
    guideId,
    channelId,
    [...names].join('\n'),
  ]);
  await insertAll(transaction, INSERT_PROGRAMME, programmes, (programme) =>
    programmeValues(guideId, programme),
  );
  const time = fetchedAt.toISOString();
  await transaction.execute(INSERT_META, [
    guideId,
    time,
    namesById.size,
    programmes.length,
    droppedCount,
    withoutPassword(address),
    time,
  ]);
}

/** A channel that comes twice has the names of both. */
function mergeChannels(
  channels: readonly GuideChannelEntry[],
): ReadonlyMap<string, ReadonlySet<string>> {
  const namesById = new Map<string, Set<string>>();
  for (const { channelId, displayNames } of channels) {
    const names = namesById.get(channelId) ?? new Set();
    for (const name of displayNames) names.add(name);
    namesById.set(channelId, names);
  }
  return namesById;
}

async function insertAll<Item>(
  transaction: SqlSession,
  sql: string,
  items: readonly Item[],
  valuesOf: (item: Item) => readonly SqlValue[],
): Promise<void> {
  for (let start = 0; start < items.length; start += BATCH_SIZE) {
    await transaction.executeMany(sql, items.slice(start, start + BATCH_SIZE).map(valuesOf));
  }
}

function programmeValues(guideId: string, programme: GuideProgramme): SqlValue[] {
  const { channelKey, title, description, genre, episode, rating, startMs, endMs } = programme;
  return [
    guideId,
    channelKey,
    title,
    description ?? null,
    genre ?? null,
    episode ?? null,
    rating ?? null,
    startMs,
    endMs,
  ];
}
