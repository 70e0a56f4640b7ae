/*
 * Answers which programmes some channels show within a window. Channels and guide targets are
 * loaded side by side, as neither needs the other; then both go into one query, whose result is
 * put back under the channels and cut to the fields listed here.
 */
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { toEpgChannelRefs } from '../../live/epg/epg_channel_ref.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import { epgGuideTargetsProvider } from '../../live/epg/guides/epg_guides.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { NativeEpgChannel } from '../protocol/native_player_callbacks.ts';

/** What channels show between two times. A guide that can't be read is an empty one. */
export async function readEpgRangeForNative(
  providers: Reader,
  channelIds: readonly string[],
  from: Date,
  to: Date,
): Promise<readonly NativeEpgChannel[]> {
  try {
    const [channels, guides] = await Promise.all([
      providers.read(liveCatalogDbProvider).channelsByIds(channelIds),
      providers.read(epgGuideTargetsProvider.future),
    ]);
    const programmes = await providers
      .read(epgRepositoryProvider)
      .programmesInWindow(toEpgChannelRefs(channels), guides, { from, to });
    // Built from the channels found: one without programmes still gets an entry, with an empty
    // list, while an id that the catalog didn't return gets none.
    return channels.map(({ id, catchupDays = 0 }) => ({
      id,
      catchupDays,
      programs: (programmes.get(id) ?? []).map(({ title, start, end, description }) => ({
        title,
        start,
        end,
        description,
      })),
    }));
  } catch {
    return [];
  }
}
