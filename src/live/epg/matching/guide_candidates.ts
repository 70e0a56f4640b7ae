import { createWorkQueue } from '../../../core/storage/work_queue.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import type { GuideChannel } from './guide_channel.ts';
import type { AskedGuide } from './stored_guide.ts';

/** Answers for each live channel, in their order. */
type FindGuideChannels = (
  guides: readonly AskedGuide[],
  channels: readonly EpgChannelRef[],
) => Promise<readonly (readonly GuideChannel[])[]>;

type Known = Map<string, readonly GuideChannel[]>;

/**
 * Which guide channels may be a live channel. What was found is remembered, also that there is none, or
 * every list would be looked up again each minute.
 */
export class GuideCandidates {
  private known: Known = new Map();
  private guides = '';
  private readonly runInTurn = createWorkQueue();

  constructor(private readonly findGuideChannels: FindGuideChannels) {}

  /** The guides have other data. */
  forget(): void {
    this.known = new Map();
  }

  /** By live channel. */
  async find(
    guides: readonly AskedGuide[],
    channels: readonly EpgChannelRef[],
  ): Promise<ReadonlyMap<string, readonly GuideChannel[]>> {
    const isComplete = missingIn(this.knownFor(guides), channels).length === 0;
    const known = isComplete
      ? this.known
      : await this.runInTurn(() => this.complete(this.knownFor(guides), guides, channels));
    return new Map(
      channels.map((channel) => [channel.channelId, known.get(signatureOf(channel)) ?? []]),
    );
  }

  /** The answer is the map it began with: a newer one may be about newer data. */
  private async complete(
    known: Known,
    guides: readonly AskedGuide[],
    channels: readonly EpgChannelRef[],
  ): Promise<Known> {
    const missing = missingIn(known, channels);
    if (missing.length === 0) return known;
    const found = await this.findGuideChannels(guides, missing);
    for (const [index, channel] of missing.entries()) {
      known.set(signatureOf(channel), found[index] ?? []);
    }
    return known;
  }

  /** Another choice or order of guides begins anew. */
  private knownFor(guides: readonly AskedGuide[]): Known {
    const text = JSON.stringify(guides.map(({ id, sourceId }) => [id, sourceId]));
    if (text !== this.guides) this.forget();
    this.guides = text;
    return this.known;
  }
}

function missingIn(known: Known, channels: readonly EpgChannelRef[]): EpgChannelRef[] {
  return channels.filter((channel) => !known.has(signatureOf(channel)));
}

function signatureOf({
  channelId,
  name,
  epgChannelId = '',
  epgChannelName = '',
}: EpgChannelRef): string {
  return [channelId, name, epgChannelId, epgChannelName].join('\0');
}
