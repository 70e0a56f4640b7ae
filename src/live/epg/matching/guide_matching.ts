import type { Clock } from '../../../core/environment/clock.ts';
import type { EpgChannelBinding } from '../../../watch_state/epg_channel_binding.ts';
import type { GuideFile } from '../database/guide_file.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { findGuideChannels } from './find_guide_channels.ts';
import { GuideCandidates } from './guide_candidates.ts';
import type { GuideChannel } from './guide_channel.ts';
import { matchGuideChannels } from './match_guide_channels.ts';
import type { PresentBindings } from './present_bindings.ts';
import {
  type GuideChannelOption,
  searchGuideChannels,
  type SearchGuideChannelsQuery,
} from './search_guide_channels.ts';
import type { AskedGuide } from './stored_guide.ts';

export interface GuideMatchingOptions {
  readonly clock: Clock;
  /** The folder of the live catalogue. */
  readonly supportPath: () => Promise<string>;
  /** What users pinned by hand; without them there is none. */
  readonly bindings?: Pick<PresentBindings, 'bindingsByChannel'>;
}

/** Tells which guide channel a live channel is. The lists are long, so jobs look things up beside the files. */
export class GuideMatching {
  private readonly automatic = new GuideCandidates((guides, channels) =>
    this.file.runJob(findGuideChannels, { guides: guides.map(askedOf), channels }),
  );

  constructor(
    private readonly file: GuideFile,
    private readonly options: GuideMatchingOptions,
  ) {}

  /** The guides have other data. */
  forget(): void {
    this.automatic.forget();
  }

  /** By live channel, the likeliest first. One that was pinned by hand has that one alone. */
  async candidates(
    guides: readonly AskedGuide[],
    channels: readonly EpgChannelRef[],
  ): Promise<ReadonlyMap<string, readonly GuideChannel[]>> {
    const bindings = await this.readBindings();
    const free = channels.filter(({ channelId }) => !bindings.has(channelId));
    const found = await this.automatic.find(guides, free);
    return new Map(
      channels.map(({ channelId }) => {
        const binding = bindings.get(channelId);
        if (!binding) return [channelId, found.get(channelId) ?? []];
        const { guideId, guideChannelKey: channelKey } = binding;
        return [channelId, [{ guideId, channelKey }]];
      }),
    );
  }

  /** Looks up all channels of these sources anew, and answers how many there are. */
  async matchAll(guides: readonly AskedGuide[], sourceIds: readonly string[]): Promise<number> {
    const bindings = await this.readBindings();
    return this.file.runJob(matchGuideChannels, {
      supportPath: await this.options.supportPath(),
      guides: guides.map(askedOf),
      sourceIds,
      bindings: [...bindings.values()],
      matchedAtMs: this.options.clock().getTime(),
    });
  }

  async search(query: SearchGuideChannelsQuery): Promise<readonly GuideChannelOption[]> {
    return query.guideIds.length === 0 ? [] : this.file.runJob(searchGuideChannels, query);
  }

  private async readBindings(): Promise<ReadonlyMap<string, EpgChannelBinding>> {
    return (await this.options.bindings?.bindingsByChannel()) ?? new Map();
  }
}

/** Only this goes to the jobs: targets have addresses with passwords. */
function askedOf({ id, sourceId }: AskedGuide): AskedGuide {
  return { id, sourceId };
}
