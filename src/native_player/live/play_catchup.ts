/*
 * Turns an order for a past programme into a playback request. The channel leads to its source,
 * the source's type to an adapter, and the adapter makes the address from the start, the length
 * and the present time. A lookup that finds nothing ends in undefined, while an exception is
 * reported and then passed on.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { IndexableSourceAdapter } from '../../sources/adapters/source_adapter.ts';
import { sourceAdaptersProvider } from '../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { streamRequestOf } from '../../sources/offer/stream_request.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import type { CatchupOrder } from '../protocol/native_player_callbacks.ts';

/** What plays a past programme; none where its source keeps none. The viewer is told of a failure, too. */
export async function playCatchupForNative(
  providers: Reader,
  order: CatchupOrder,
): Promise<PlaybackRequest | undefined> {
  try {
    // The await is needed: with the bare promise returned, a rejection would bypass this catch and
    // go unreported.
    return await findCatchup(providers, order);
  } catch (error) {
    reportHandledError(error, {
      message: 'Native live catchup resolution failed',
      fingerprint: ['playback', 'live_catchup', 'native'],
      tags: { error_origin: 'playback', playback_kind: 'live_catchup' },
    });
    throw error;
  }
}

async function findCatchup(
  providers: Reader,
  { channelId, start, end, title }: CatchupOrder,
): Promise<PlaybackRequest | undefined> {
  const [channel] = await providers.read(liveCatalogDbProvider).channelsByIds([channelId]);
  if (channel?.sourceId === undefined) return undefined;
  const source = await providers.read(sourcesRepositoryProvider).findById(channel.sourceId);
  const adapter = source && providers.read(sourceAdaptersProvider).get(source.type);
  // This also turns away an unknown source and a type that has no adapter, since undefined is an
  // instance of nothing.
  if (!(adapter instanceof IndexableSourceAdapter)) return undefined;
  const now = providers.read(clockProvider)();
  // In milliseconds: a programme from 20:00 to 21:00 gives 3,600,000.
  const durationMs = end.getTime() - start.getTime();
  const options = await providers.read(sourceRequestOptionsProvider.future);
  const url = await adapter.catchupUrl(channel, { start, durationMs, now }, options);
  if (!url) return undefined;
  const { sourceId, sourceName, name } = channel;
  // The spread has to come first, so that the address, protocol and other fields below win over
  // what was derived from the channel's live stream.
  return {
    ...streamRequestOf(channel.streamUrl, options.userAgent),
    url,
    title: title ?? name,
    isLive: false,
    protocol: 'mpegTs',
    episodes: [],
    sourceId,
    sourceName,
    startHeld: false,
  };
}
