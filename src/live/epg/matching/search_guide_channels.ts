import { placeholders } from '../../../platform/database/placeholders.ts';
import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import type { Host } from '../../../platform/host/host.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { plainSpelling } from '../../catalog/plain_channel_name.ts';
import { withGuideDatabase } from '../database/guide_database.ts';
import { type ChannelHome, homeIn, nearnessOf } from './channel_home.ts';
import { EpgChannelMatchIndex } from './epg_channel_match_index.ts';
import type { GuideChannel } from './guide_channel.ts';
import { homeOfGuideChannel } from './namesakes.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';
import { stripGuideNameTokens } from './picture_words.ts';
import { otherNamesOf } from './similar_names.ts';
import {
  namesOfGuideChannel,
  namesOfLiveChannel,
  type StationName,
  stationKey,
} from './station_name.ts';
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
 * it, a station may be spelled otherwise there: "BBC One" for "UK: BBC 1", or "TV Pink" for "PINK TV". Those of the
 * country that the text tells come first then.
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
      const text = plainGuideName(request.text);
      const options = optionsFrom(rows, limit, (name) => name.includes(text));
      if (options.length > 0) return options;
      const names = namesOfLiveChannel(request.text);
      const spelled = spelledOtherwise(rows, names);
      return spelled.length > 0
        ? spelled.slice(0, limit)
        : optionsFrom(rowsLike(names, request.text, rows), limit, () => true);
    }),
);

/** Those from where the text says come first, and of these the ones that have all its words. */
function spelledOtherwise(
  rows: readonly SqlRow[],
  names: readonly StationName[],
): readonly GuideChannelOption[] {
  const keys = names.flatMap(keysOf);
  const options = optionsFrom(rows, Infinity, (name) => {
    const other = keyOf(name);
    return keys.some((key) => other.includes(key));
  });
  const isCalled = ({ displayName }: GuideChannelOption, { key }: StationName): boolean =>
    keyOf(plainGuideName(displayName)).includes(key);
  // "5 USA" is a name, but "Discovery FR" is the French "Discovery".
  const meant = names.find((name) => options.some((option) => isCalled(option, name))) ?? names[0];
  if (!meant) return [];
  const home = homeIn(meant.tags.join(' '), []);
  const likenessOf = (option: GuideChannelOption): number =>
    (home.countries.length > 0 ? nearnessOf(home, homeOf(option)) : 0) +
    (isCalled(option, meant) ? 0.5 : 0);
  const likeness = new Map(options.map((option) => [option, likenessOf(option)]));
  return options.toSorted((one, other) => likeness.get(other)! - likeness.get(one)!);
}

/** "TV Doma" may be "Doma TV", but "Doma" would be in too many names. */
function keysOf(name: StationName): readonly string[] {
  const keys = [name, ...otherNamesOf(name)].map(({ key }) => key);
  return keys.filter(({ length }) => length >= name.key.length);
}

function keyOf(normalName: string): string {
  return stationKey(stripGuideNameTokens(normalName.split(' ')));
}

function homeOf({ channelKey, displayName }: GuideChannelOption): ChannelHome {
  const tags = namesOfGuideChannel(displayName).flatMap((name) => name.tags);
  return homeOfGuideChannel({ channelKey, displayNames: [displayName] }, tags);
}

/** Those that a live channel of these names would take its programmes from. */
function rowsLike(names: readonly StationName[], text: string, rows: readonly SqlRow[]): SqlRow[] {
  const channels = rows.map((row, place) => ({
    channelKey: String(place),
    displayNames: displayNamesIn(readText(row, 'display_names')),
  }));
  const found = new EpgChannelMatchIndex(channels).find(names, { channelId: '', name: text });
  return found.map(({ channelKey }) => rows[Number(channelKey)]!);
}

function plainGuideName(name: string): string {
  return plainSpelling(normalizeGuideName(name));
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
  const isFound = [channelKey, ...names].some((name) => isMeant(plainGuideName(name)));
  return isFound ? { guideId, channelKey, displayName: names[0] ?? channelKey } : undefined;
}
