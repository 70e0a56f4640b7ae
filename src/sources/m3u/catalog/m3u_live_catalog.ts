/*
 * Reads the live channels of a playlist in a job and gathers them for the caller. The job converts
 * the entries and delivers each group of channels as JSON bytes; the reader decodes the pieces and
 * appends them to one list. Addresses cross as text, so `sentChannel` and `receivedChannel` must
 * stay each other's counterpart.
 */
import { Address } from '../../../platform/address/address.ts';
import type { Host } from '../../../platform/host/host.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { runInTurns } from '../../../platform/jobs/run_in_turns.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { m3uEntries } from '../client/m3u_entries.ts';
import type { M3uJobRequest } from '../m3u_job_request.ts';
import { m3uEntryToLiveChannel } from './m3u_entry_to_live_channel.ts';

/** A channel as plain data. */
type SentChannel = Omit<LiveChannel, 'streamUrl' | 'logoUrl'> & {
  readonly streamUrl: string;
  readonly logoUrl?: string;
};

/**
 * Each piece is a complete JSON array, so the shared encoder and decoder carry nothing over from
 * one piece to the next.
 */
const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Delivers the channels as they come, as JSON. */
export const m3uLiveCatalog = defineJob(
  'm3u-live-catalog',
  async (
    host,
    { config, options }: M3uJobRequest,
    deliver: (piece: Uint8Array) => void,
  ): Promise<void> => {
    for await (const entries of m3uEntries(host.http, config, options)) {
      const live = entries.filter(({ kind }) => kind === 'live');
      const channels = live.map((entry) => sentChannel(m3uEntryToLiveChannel(entry, options)));
      // A group with only films or series sends no piece.
      if (channels.length > 0) deliver(encoder.encode(JSON.stringify(channels)));
    }
  },
);

/** The live channels of a playlist, in its order. */
export async function readLiveChannels(
  host: Pick<Host, 'jobs'>,
  request: M3uJobRequest,
): Promise<readonly LiveChannel[]> {
  const channels: LiveChannel[] = [];
  // The list grows while the job runs and is returned only after it has ended; if the job fails,
  // the channels gathered so far are not returned.
  await runInTurns(host, m3uLiveCatalog, request, {
    onPiece(piece) {
      // The job above wrote them.
      const sent = JSON.parse(decoder.decode(piece)) as readonly SentChannel[];
      for (const channel of sent) channels.push(receivedChannel(channel));
    },
  });
  return channels;
}

function sentChannel(channel: LiveChannel): SentChannel {
  const { streamUrl, logoUrl } = channel;
  // JSON has no address type, hence the text. A missing logo is undefined, which JSON leaves out,
  // and it is undefined again on arrival.
  return { ...channel, streamUrl: streamUrl.toString(), logoUrl: logoUrl?.toString() };
}

function receivedChannel(channel: SentChannel): LiveChannel {
  const { streamUrl, logoUrl } = channel;
  // A channel must have a stream address, so text that can't be parsed becomes the empty one; a
  // logo may simply be missing.
  return {
    ...channel,
    streamUrl: Address.parse(streamUrl) ?? Address.empty,
    logoUrl: logoUrl === undefined ? undefined : Address.parse(logoUrl),
  };
}
