/*
 * Matches all live channels of the given sources in one job and replaces the stored matches with
 * the result. Guides and pinned channels are read first; then the live catalogue is walked page by
 * page, and each channel gets the pinned guide channel or else the first candidate. The rows
 * gather in memory and are written at the end, so a failure while matching leaves the earlier
 * matches as they were.
 */
import type { Database } from '../../../platform/database/database.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlValue } from '../../../platform/host/databases.ts';
import type { Host } from '../../../platform/host/host.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import type { EpgChannelBinding } from '../../../watch_state/epg_channel_binding.ts';
import { LiveCatalogDb } from '../../catalog/live_catalog_db.ts';
import { changeGuides, withGuideDatabase } from '../database/guide_database.ts';
import type { GuideChannel } from './guide_channel.ts';
import { loadEpgChannelRefs } from './load_epg_channel_refs.ts';
import { resolveGuideCandidates } from './resolve_guide_candidates.ts';
import { type AskedGuide, readStoredGuides } from './stored_guide.ts';

const INSERT = `INSERT INTO epg_channel_match
  (channel_id, source_id, guide_id, channel_key, strategy, matched_at_ms) VALUES (?, ?, ?, ?, 0, ?)`;

interface MatchGuideChannelsRequest {
  readonly databasePath: string;
  /** The folder of the live catalogue. */
  readonly supportPath: string;
  /** Whose live channels are looked up. */
  readonly sourceIds: readonly string[];
  readonly guides: readonly AskedGuide[];
  readonly bindings: readonly EpgChannelBinding[];
  readonly matchedAtMs: number;
}

/** Finds the guide channel of every live channel and stores it. Answers how many live channels there are. */
export const matchGuideChannels = defineJob(
  'epg-coverage',
  (host: Host, request: MatchGuideChannelsRequest): Promise<number> =>
    withGuideDatabase(host, request.databasePath, async (database) => {
      const supportPath = async (): Promise<string> => request.supportPath;
      const liveCatalog = new LiveCatalogDb({ host, supportPath, whenDamaged: 'fail' });
      try {
        // The await matters: without it the catalogue would be closed while its pages are still
        // being read. It's closed after a failure, too.
        return await matchAll(database, await liveCatalog.open(), request);
      } finally {
        await liveCatalog.close();
      }
    }),
);

async function matchAll(
  database: Database,
  liveCatalog: Database,
  { guides, bindings, sourceIds, matchedAtMs }: MatchGuideChannelsRequest,
): Promise<number> {
  const stored = await readStoredGuides(database, guides);
  const bound = await readBoundChannels(database, bindings);
  const rows: SqlValue[][] = [];
  let channelCount = 0;
  for await (const channels of loadEpgChannelRefs(liveCatalog, sourceIds)) {
    // Counts channels without a match as well, so the answer may be higher than the number of
    // rows.
    channelCount += channels.length;
    for (const channel of channels) {
      const { channelId, sourceId = '' } = channel;
      // An empty list from a binding still counts as an answer: a pinned channel without
      // programmes gets no row and isn't matched automatically.
      const [match] = bound.get(channelId) ?? resolveGuideCandidates(channel, stored);
      if (match) rows.push([channelId, sourceId, match.guideId, match.channelKey, matchedAtMs]);
    }
  }
  // Everything is deleted, also the matches of sources that weren't asked for, so a request must
  // name all sources whose matches should be there afterwards.
  await changeGuides(database, async (transaction) => {
    await transaction.execute('DELETE FROM epg_channel_match');
    await transaction.executeMany(INSERT, rows);
  });
  return channelCount;
}

/** By live channel; where the bound one has no programmes, there is none. */
async function readBoundChannels(
  database: SqlSession,
  bindings: readonly EpgChannelBinding[],
): Promise<ReadonlyMap<string, readonly GuideChannel[]>> {
  const bound = new Map<string, readonly GuideChannel[]>();
  for (const { channelId, guideId, guideChannelKey: channelKey } of bindings) {
    const programmes = await database.query(
      'SELECT 1 FROM epg_programs WHERE guide_id = ? AND channel_key = ? LIMIT 1',
      [guideId, channelKey],
    );
    // If two bindings name the same live channel, the later one counts.
    bound.set(channelId, programmes.length > 0 ? [{ guideId, channelKey }] : []);
  }
  return bound;
}
