/*
 * Reads the live channels of a playlist inside a job and hands them back as one list. The job
 * turns entries into channels and sends them on batch by batch, with their addresses written as
 * strings; the calling side parses the strings and appends each batch, so the playlist's order
 * holds. The two conversions at the end mirror each other: a further address field would have to
 * be handled in both.
 */
import type { LiveChannel } from '../../live/catalog/live_channel.ts';
import { Address } from '../../platform/address/address.ts';
import type { Host } from '../../platform/host/host.ts';
import { defineJob } from '../../platform/jobs/job.ts';
import { runJob } from '../../platform/jobs/run_job.ts';
import { m3uEntries } from './m3u_entries.ts';
import { m3uEntryToLiveChannel } from './m3u_entry_to_live_channel.ts';
import type { M3uJobRequest } from './m3u_job_request.ts';

/** A channel as plain data. */
type SentChannel = Omit<LiveChannel, 'streamUrl' | 'logoUrl'> & {
  readonly streamUrl: string;
  readonly logoUrl?: string;
};

/** Delivers the channels as they come: all in one message would hold the app up. */
export const m3uLiveCatalog = defineJob(
  'm3u-live-catalog',
  async (
    host,
    { config, options }: M3uJobRequest,
    deliver: (channels: readonly SentChannel[]) => void,
  ): Promise<void> => {
    for await (const entries of m3uEntries(host.http, config, options)) {
      const live = entries.filter(({ kind }) => kind === 'live');
      // A batch of nothing but films or episodes sends no message.
      if (live.length > 0) {
        deliver(live.map((entry) => sentChannel(m3uEntryToLiveChannel(entry, options))));
      }
    }
  },
);

/** The live channels of a playlist, in its order. */
export async function readLiveChannels(
  host: Pick<Host, 'jobs'>,
  request: M3uJobRequest,
): Promise<readonly LiveChannel[]> {
  const channels: LiveChannel[] = [];
  await runJob(host, m3uLiveCatalog, request, {
    onProgress: (sent) => {
      for (const channel of sent) channels.push(receivedChannel(channel));
    },
  });
  return channels;
}

function sentChannel(channel: LiveChannel): SentChannel {
  const { streamUrl, logoUrl } = channel;
  return { ...channel, streamUrl: streamUrl.toString(), logoUrl: logoUrl?.toString() };
}

function receivedChannel(channel: SentChannel): LiveChannel {
  const { streamUrl, logoUrl } = channel;
  // The spread comes first so that the parsed addresses replace the strings. A channel must have a
  // `streamUrl`, hence the empty address where parsing gives none; a logo may simply be missing.
  return {
    ...channel,
    streamUrl: Address.parse(streamUrl) ?? Address.empty,
    logoUrl: logoUrl === undefined ? undefined : Address.parse(logoUrl),
  };
}
