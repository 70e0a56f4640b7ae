import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { minuteClockProvider } from '../../core/environment/minute_clock.ts';
import { watchUser } from '../../core/session/user_scope.ts';
import { asyncProvider, family, type Reader } from '../../platform/providers/providers.ts';
import { sourceLiveCatalogProvider } from '../../sources/adapters/source_live_catalog.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { toEpgChannelRefs } from './epg_channel_ref.ts';
import type { EpgNowNext } from './epg_now_next.ts';
import { epgRepositoryProvider } from './epg_repository.ts';
import { epgGuideTargetsProvider } from './guides/epg_guides.ts';

const KEPT_MS = 120_000;

type NowNextByChannel = ReadonlyMap<string, EpgNowNext>;

/** What these channels show, by their ids; it moves on every minute while somebody looks. */
export const epgNowNextForChannelsProvider = family(
  (channels: readonly LiveChannel[]) =>
    asyncProvider<NowNextByChannel>(
      async (ref) => {
        cacheProviderFor(ref, KEPT_MS);
        if (channels.length === 0) return new Map();
        // Each profile has bindings of its own.
        watchUser(ref);
        const targets = await ref.watch(epgGuideTargetsProvider.future);
        if (targets.length === 0) return new Map();
        const { value: now } = ref.watch(minuteClockProvider);
        const repository = ref.watch(epgRepositoryProvider);
        return repository.nowNextForChannels(toEpgChannelRefs(channels), targets, now);
      },
      { auto: true },
    ),
  keyOfChannels,
);

/** The same for all channels of a source, as the source itself lists them. */
export const epgNowNextForSourceProvider = family((sourceId: string) =>
  asyncProvider<NowNextByChannel>(
    async (ref) => {
      const { channels } = await ref.watch(sourceLiveCatalogProvider(sourceId).future);
      return ref.watch(epgNowNextForChannelsProvider(channels).future);
    },
    { auto: true },
  ),
);

/** Has what channels show read anew: after a change of a guide or of a binding. */
export function invalidateGuideProviders(providers: Reader, sourceId?: string): void {
  providers.invalidate(epgNowNextForChannelsProvider);
  providers.invalidate(
    sourceId === undefined ? epgNowNextForSourceProvider : epgNowNextForSourceProvider(sourceId),
  );
}

const keys = new WeakMap<readonly LiveChannel[], string>();

/** Views ask for the same long list at every redraw. */
function keyOfChannels(channels: readonly LiveChannel[]): string {
  const known = keys.get(channels);
  if (known !== undefined) return known;
  const key = JSON.stringify(
    channels.map(({ id, sourceId, epgChannelId, epgChannelName }) => [
      id,
      sourceId,
      epgChannelId,
      epgChannelName,
    ]),
  );
  keys.set(channels, key);
  return key;
}
