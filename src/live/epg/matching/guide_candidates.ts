import { createWorkQueue } from '../../../core/storage/work_queue.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import type { GuideChannel } from './guide_channel.ts';
import type { AskedGuide } from './stored_guide.ts';

/** Answers for each live channel, in their order. */
type FindGuideChannels = (
  guides: readonly AskedGuide[],
  channels: readonly EpgChannelRef[],
) => Promise<readonly (readonly GuideChannel[])[]>;

/** What was found, by `signatureOf`: also that there is nothing. */
type Known = Map<string, readonly GuideChannel[]>;

/** Live channels that are looked up together. */
interface LookUp {
  readonly known: Known;
  readonly channels: Map<string, EpgChannelRef>;
  readonly ended: Promise<void>;
}

/** Which guide channels may be a live channel. It remembers them, or each list would be looked up every minute. */
export class GuideCandidates {
  private known: Known = new Map();
  private guides = '';
  private readonly runInTurn = createWorkQueue();
  /** Waits for its turn. */
  private next?: LookUp;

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
    // Kept here, since what comes next may be about newer data.
    const known = this.knownFor(guides);
    const missing = channels.filter((channel) => !known.has(signatureOf(channel)));
    if (missing.length > 0) await this.lookUp(known, guides, missing);
    return new Map(
      channels.map((channel) => [channel.channelId, known.get(signatureOf(channel)) ?? []]),
    );
  }

  /** Another choice or order of guides begins anew. */
  private knownFor(guides: readonly AskedGuide[]): Known {
    const text = JSON.stringify(guides.map(({ id, sourceId }) => [id, sourceId]));
    if (text !== this.guides) this.forget();
    this.guides = text;
    return this.known;
  }

  /** Lists that open together share a job: it reads all guides first. */
  private lookUp(
    known: Known,
    guides: readonly AskedGuide[],
    missing: readonly EpgChannelRef[],
  ): Promise<void> {
    if (this.next?.known !== known) {
      const channels = new Map<string, EpgChannelRef>();
      const ended = this.runInTurn(async () => {
        if (this.next?.known === known) this.next = undefined;
        const found = await this.findGuideChannels(guides, [...channels.values()]);
        for (const [index, signature] of [...channels.keys()].entries()) {
          known.set(signature, found[index] ?? []);
        }
      });
      this.next = { known, channels, ended };
    }
    for (const channel of missing) this.next.channels.set(signatureOf(channel), channel);
    return this.next.ended;
  }
}

function signatureOf(channel: EpgChannelRef): string {
  const { channelId, name, groupName = '', epgChannelId = '', epgChannelName = '' } = channel;
  return [channelId, name, groupName, epgChannelId, epgChannelName].join('\0');
}
