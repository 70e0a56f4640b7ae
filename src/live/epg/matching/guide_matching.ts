import type { Clock } from '../../../core/environment/clock.ts';
import type { Host } from '../../../platform/host/host.ts';
import { runJob } from '../../../platform/jobs/run_job.ts';
import type { EpgBindingRepository } from '../../../watch_state/epg_binding_repository.ts';
import type { EpgChannelBinding } from '../../../watch_state/epg_channel_binding.ts';
import { guideDatabasePath, guideFolder, type GuideStorage } from '../database/guide_database.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { findGuideChannels } from './find_guide_channels.ts';
import { GuideCandidates } from './guide_candidates.ts';
import type { GuideChannel } from './guide_channel.ts';
import { matchGuideChannels } from './match_guide_channels.ts';
import {
  type GuideChannelOption,
  searchGuideChannels,
  type SearchGuideChannelsQuery,
} from './search_guide_channels.ts';
import type { AskedGuide } from './stored_guide.ts';

export interface GuideMatchingOptions extends GuideStorage {
  readonly host: Pick<Host, 'databases' | 'files' | 'jobs'>;
  readonly clock: Clock;
  /** What users pinned by hand; without them there is none. */
  readonly bindings?: Pick<EpgBindingRepository, 'bindingsByChannel'>;
}

/** Tells which guide channel a live channel is. The lists are long, so jobs look things up beside the files. */
export class GuideMatching {
  private readonly automatic = new GuideCandidates(async (guides, channels) => {
    const request = { databasePath: await this.databasePath(), guides: guides.map(askedOf) };
    return runJob(this.options.host, findGuideChannels, { ...request, channels });
  });

  constructor(private readonly options: GuideMatchingOptions) {}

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
    return runJob(this.options.host, matchGuideChannels, {
      databasePath: await this.databasePath(),
      supportPath: await this.options.supportPath(),
      guides: guides.map(askedOf),
      sourceIds,
      bindings: [...bindings.values()],
      matchedAtMs: this.options.clock().getTime(),
    });
  }

  async search(query: SearchGuideChannelsQuery): Promise<readonly GuideChannelOption[]> {
    if (query.guideIds.length === 0) return [];
    const databasePath = await this.databasePath();
    return runJob(this.options.host, searchGuideChannels, { ...query, databasePath });
  }

  private async readBindings(): Promise<ReadonlyMap<string, EpgChannelBinding>> {
    return (await this.options.bindings?.bindingsByChannel()) ?? new Map();
  }

  private async databasePath(): Promise<string> {
    return guideDatabasePath(await guideFolder(this.options));
  }
}

/** Only this goes to the jobs: targets have addresses with passwords. */
function askedOf({ id, sourceId }: AskedGuide): AskedGuide {
  return { id, sourceId };
}
