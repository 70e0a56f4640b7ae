/*
 * Defines the job that looks up candidates for a list of live channels in the guide database. The
 * guides are read once, and each channel is then resolved against them in memory.
 */
import type { Host } from '../../../platform/host/host.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { withGuideDatabase } from '../database/guide_database.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import type { GuideChannel } from './guide_channel.ts';
import { resolveGuideCandidates } from './resolve_guide_candidates.ts';
import { type AskedGuide, readStoredGuides } from './stored_guide.ts';

const MAX_CANDIDATES = 6;

interface FindGuideChannelsRequest {
  readonly databasePath: string;
  readonly guides: readonly AskedGuide[];
  readonly channels: readonly EpgChannelRef[];
}

/** For each live channel, in their order, the guide channels that may be it. */
export const findGuideChannels = defineJob(
  'epg-candidates',
  (
    host: Host,
    { databasePath, guides, channels }: FindGuideChannelsRequest,
  ): Promise<(readonly GuideChannel[])[]> =>
    withGuideDatabase(host, databasePath, async (database) => {
      const stored = await readStoredGuides(database, guides);
      // A channel without candidates keeps its place with an empty list, because the answers are
      // paired with the channels by index. Of 9 candidates the first 6 stay.
      return channels.map((channel) =>
        [...resolveGuideCandidates(channel, stored)].slice(0, MAX_CANDIDATES),
      );
    }),
);
