import { placeholders } from '../../../platform/database/placeholders.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import type { Host } from '../../../platform/host/host.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { withGuideDatabase } from '../database/guide_database.ts';
import { EpgChannelMatchIndex } from './epg_channel_match_index.ts';
import type { GuideChannel } from './guide_channel.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';
import { namesOfLiveChannel, type StationName, stationKey } from './station_name.ts';
import { displayNamesIn } from './stored_guide.ts';

export interface SearchGuideChannelsQuery {
  readonly guideIds: readonly string[];
  readonly text: string;
  readonly limit: number;
}

/** A guide channel to choose. */
export interface GuideChannelOption extends GuideChannel {
  readonly displayName: string;
}

interface SearchGuideChannelsRequest extends SearchGuideChannelsQuery {
  readonly databasePath: string;
}

/**
 * The first channels whose id or one of whose names has the text in it; without a text, the first ones. Where none has
 * it, a station may be spelled otherwise there: "BBC One" for "UK: BBC 1", or "TV Pink" for "PINK TV".
 */
export const searchGuideChannels = defineJob(
  'epg-search',
  (host: Host, request: SearchGuideChannelsRequest): Promise<GuideChannelOption[]> =>
    withGuideDatabase(host, request.databasePath, async (database) => {
      const { guideIds, limit } = request;
      const rows = await database.query(
        `SELECT guide_id, channel_id, display_names FROM epg_channels
         WHERE guide_id IN (${placeholders(guideIds)})`,
        guideIds,
      );
      const text = normalizeGuideName(request.text);
      const options = optionsFrom(rows, limit, (name) => name.includes(text));
      if (options.length > 0) return options;
      const names = namesOfLiveChannel(request.text);
      const spelledOtherwise = optionsFrom(rows, limit, (name) => {
        const other = stationKey(name.split(' '));
        return names.some(({ key }) => other.includes(key));
      });
      return spelledOtherwise.length > 0
        ? spelledOtherwise
        : optionsFrom(rowsLike(names, request.text, rows), limit, () => true);
    }),
);

/** Those that a live channel of these names would take its programmes from. */
function rowsLike(names: readonly StationName[], text: string, rows: readonly SqlRow[]): SqlRow[] {
  const channels = rows.map((row, place) => ({
    channelKey: String(place),
    displayNames: displayNamesIn(readText(row, 'display_names')),
  }));
  const found = new EpgChannelMatchIndex(channels).find(names, { channelId: '', name: text });
  return found.map(({ channelKey }) => rows[Number(channelKey)]!);
}

/** Whether a normalised name is meant. */
type Test = (name: string) => boolean;

function optionsFrom(rows: readonly SqlRow[], limit: number, isMeant: Test): GuideChannelOption[] {
  const options: GuideChannelOption[] = [];
  for (const row of rows) {
    const option = optionFrom(row, isMeant);
    if (option && options.push(option) === limit) break;
  }
  return options;
}

function optionFrom(row: SqlRow, isMeant: Test): GuideChannelOption | undefined {
  const guideId = readText(row, 'guide_id');
  const channelKey = readText(row, 'channel_id');
  if (!guideId || !channelKey) return undefined;
  const names = displayNamesIn(readText(row, 'display_names'));
  const isFound = [channelKey, ...names].some((name) => isMeant(normalizeGuideName(name)));
  return isFound ? { guideId, channelKey, displayName: names[0] ?? channelKey } : undefined;
}
