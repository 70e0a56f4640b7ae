/*
 * Stores a guide in two stages. Programmes first gather in a temporary table while the guide is
 * read, and one change then swaps the old rows for the new. A guide that fails or proves empty
 * throws before that change, so the stored rows remain. The collector is shared with the `read`
 * function, which fills it; its snapshot supplies the channels and counts, while the programmes
 * themselves go through `ArrivingProgrammes`.
 */
import { ensureRoom } from '../../../core/storage/ensure_room.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { Host } from '../../../platform/host/host.ts';
import { deleteGuideRows, deleteProgrammes } from '../database/delete_guide_rows.ts';
import { changeGuides, withGuideDatabase } from '../database/guide_database.ts';
import { GuideCollector, WINDOW_MS } from '../xmltv/guide_collector.ts';
import type { GuideChannelEntry, GuideProgramme, GuideSnapshot } from '../xmltv/guide_snapshot.ts';
import { ArrivingProgrammes } from './arriving_programmes.ts';
import { EpgEmptySnapshotException } from './guide_errors.ts';
import type { GuideJobRequest, GuideJobResult } from './guide_job.ts';
import { withoutPassword } from './without_password.ts';

const INSERT_CHANNEL =
  'INSERT INTO epg_channels (guide_id, channel_id, display_names) VALUES (?, ?, ?)';
const INSERT_META = `INSERT INTO epg_meta
  (guide_id, updated_at_utc, channel_count, program_count, dropped_count, fetched_url,
   last_attempt_at_utc, last_error)
  VALUES (?, ?, ?, ?, ?, ?, ?, NULL)`;

/** Reads a guide, and gives its programmes as they are found. */
type ReadGuide = (collector: GuideCollector) => AsyncIterable<readonly GuideProgramme[]>;

/** Replaces all that is stored of a guide. Until it has ended, readers see what was there before. */
export function storeGuideSnapshot(
  host: Pick<Host, 'databases' | 'files'>,
  request: GuideJobRequest,
  read: ReadGuide,
): Promise<GuideJobResult> {
  return withGuideDatabase(host, request.databasePath, async (database) => {
    const collector = new GuideCollector(new Date(request.fetchedAtMs));
    const keepRoom = () => ensureRoom(host.files);
    const arriving = await ArrivingProgrammes.begin(database, keepRoom);
    // The next programmes are asked for only after these were taken in, so reading can't run ahead
    // of the disk.
    for await (const programmes of read(collector)) await arriving.add(programmes);
    const snapshot = collector.snapshot();
    // No channels is always a failure. Channels without programmes are accepted, unless programmes
    // are stored that still lie in the window.
    const isEmpty =
      snapshot.channels.length === 0 ||
      (snapshot.programmeCount === 0 && (await hasProgrammes(database, request)));
    if (isEmpty) throw new EpgEmptySnapshotException();
    // Writes the last partial batch and builds the index, both before the transaction begins.
    await arriving.finish();
    await changeGuides(database, async (transaction) => {
      // Must come before the deletions, because it reads the row that is about to be replaced.
      const since =
        snapshot.programmeCount === 0 ? await emptySince(transaction, request) : undefined;
      await deleteProgrammes(transaction, request.guideId, keepRoom);
      await deleteGuideRows(transaction, request.guideId);
      await arriving.moveTo(transaction, request.guideId);
      await storeSnapshotRows(transaction, request, snapshot, since);
    });
    return { droppedCount: snapshot.droppedCount };
  });
}

/** Those that no guide would bring any more are worth nothing. */
async function hasProgrammes(
  database: SqlSession,
  { guideId, fetchedAtMs }: GuideJobRequest,
): Promise<boolean> {
  // Measured from the start of the window, not from now: a programme that has ended still counts
  // if it ended less than `WINDOW_MS` before the fetch.
  const found = 'SELECT 1 FROM epg_programs WHERE guide_id = ? AND end_ms > ? LIMIT 1';
  return (await database.query(found, [guideId, fetchedAtMs - WINDOW_MS])).length > 0;
}

/** When the guide first came from there without programmes, if that is what is stored. */
async function emptySince(
  transaction: SqlSession,
  { guideId, address }: GuideJobRequest,
): Promise<string | undefined> {
  // The address is compared without its password, the form in which it is stored. Rows with an
  // empty time come from failed attempts and tell of no stored guide.
  const [row] = await transaction.query(
    `SELECT updated_at_utc FROM epg_meta
     WHERE guide_id = ? AND fetched_url = ? AND updated_at_utc <> '' AND program_count = 0`,
    [guideId, withoutPassword(address)],
  );
  return row && readText(row, 'updated_at_utc');
}

/**
 * `since` falls back to the time of the fetch when it is undefined. If a guide came empty on
 * Monday and again on Tuesday from the same address, `updated_at_utc` stays at Monday and
 * `last_attempt_at_utc` says Tuesday.
 */
async function storeSnapshotRows(
  transaction: SqlSession,
  { guideId, address }: GuideJobRequest,
  { fetchedAt, channels, programmeCount, droppedCount }: GuideSnapshot,
  since = fetchedAt.toISOString(),
): Promise<void> {
  const namesById = mergeChannels(channels);
  await transaction.executeMany(
    INSERT_CHANNEL,
    [...namesById].map(([channelId, names]) => [guideId, channelId, [...names].join('\n')]),
  );
  // A plain insert, which relies on the guide's former row having been deleted in this
  // transaction. The channel count is taken after merging.
  await transaction.execute(INSERT_META, [
    guideId,
    since,
    namesById.size,
    programmeCount,
    droppedCount,
    withoutPassword(address),
    fetchedAt.toISOString(),
  ]);
}

/** A channel that comes twice has the names of both. */
function mergeChannels(
  channels: readonly GuideChannelEntry[],
): ReadonlyMap<string, ReadonlySet<string>> {
  // Entries "a" with One and "a" with One, One HD become one channel with the names One and One
  // HD, in the order of their first appearance.
  const namesById = new Map<string, Set<string>>();
  for (const { channelId, displayNames } of channels) {
    const names = namesById.get(channelId) ?? new Set();
    for (const name of displayNames) names.add(name);
    namesById.set(channelId, names);
  }
  return namesById;
}
