import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import { provider } from '../../../platform/providers/providers.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import {
  type EpgBindingRepository,
  epgBindingRepositoryProvider,
} from '../../../watch_state/epg_binding_repository.ts';
import type { EpgChannelBinding } from '../../../watch_state/epg_channel_binding.ts';
import { presentChannels } from '../../catalog/channels_in_order.ts';
import type { StoredChannel } from '../../catalog/find_moved_channels.ts';
import { liveCatalogDbProvider } from '../../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../catalog/live_catalog_revision.ts';

interface PresentBindingsOptions {
  readonly bindings: Pick<EpgBindingRepository, 'bindingsByChannel'>;
  /** What stored channels are now, by their stored ids. */
  readonly findChannels: (
    stored: readonly StoredChannel[],
  ) => Promise<ReadonlyMap<string, LiveChannel>>;
  /** Of the live catalogue. */
  readonly readRevision: () => number;
}

/** What was found for a state of the bindings and of the catalogue. */
interface LookUp {
  readonly state: string;
  readonly found: Promise<ReadonlyMap<string, LiveChannel>>;
}

/** The guide bindings as they hold today: a playlist that is read again may give its channels other ids. */
export class PresentBindings {
  private lookUp?: LookUp;

  constructor(private readonly options: PresentBindingsOptions) {}

  /** By what the bound channels are called now. Of several for one channel the latest counts. */
  async bindingsByChannel(): Promise<ReadonlyMap<string, EpgChannelBinding>> {
    const bindings = await this.options.bindings.bindingsByChannel();
    const found = await this.findBound([...bindings.values()]);
    return new Map(
      [...bindings.values()].map((binding) => {
        const channelId = found.get(binding.channelId)?.id ?? binding.channelId;
        return [channelId, { ...binding, channelId }];
      }),
    );
  }

  /** Under which ids a channel was bound. */
  async storedIdsOf(channel: StoredChannel): Promise<readonly string[]> {
    const bindings = [...(await this.options.bindings.bindingsByChannel()).values()];
    const found = await this.options.findChannels([...bindings.map(storedChannelOf), channel]);
    const presentId = (id: string): string => found.get(id)?.id ?? id;
    return bindings
      .map(({ channelId }) => channelId)
      .filter((id) => presentId(id) === presentId(channel.id));
  }

  /** Kept as long as nothing changes: it may look through all channels, and lists ask every minute. */
  private async findBound(
    bindings: readonly EpgChannelBinding[],
  ): Promise<ReadonlyMap<string, LiveChannel>> {
    if (bindings.length === 0) return new Map();
    const channels = bindings.map(storedChannelOf);
    const state = JSON.stringify([this.options.readRevision(), channels]);
    if (this.lookUp?.state !== state) {
      this.lookUp = { state, found: this.options.findChannels(channels) };
    }
    const { lookUp } = this;
    try {
      return await lookUp.found;
    } catch (error) {
      if (this.lookUp === lookUp) this.lookUp = undefined;
      reportHandledError(error, { message: 'Failed to find the channels with a chosen guide' });
      return new Map();
    }
  }
}

export const presentBindingsProvider = provider((ref) => {
  const catalog = ref.watch(liveCatalogDbProvider);
  return new PresentBindings({
    bindings: ref.watch(epgBindingRepositoryProvider),
    findChannels: (stored) => presentChannels(catalog, stored),
    readRevision: () => ref.read(liveCatalogRevisionProvider),
  });
});

/** To be found in the catalogue. */
export function storedChannelOf({
  channelId,
  channelName,
  groupName,
}: EpgChannelBinding): StoredChannel {
  return { id: channelId, name: channelName, groupName };
}
