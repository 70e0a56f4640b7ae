import {
  SourceDatabase,
  type SourceDatabaseAccess,
} from '../../core/storage/source_database/source_database.ts';
import {
  deleteSourceRows,
  replaceSourceRows,
} from '../../core/storage/source_database/source_rows.ts';
import { placeholders } from '../../platform/database/placeholders.ts';
import { readNumber, readText } from '../../platform/database/row_readers.ts';
import { type LiveChannel, type LiveGroup, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { DRAWN_MARKS } from '../../titles/channels/separator_entry.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import { EmptyLiveIndexReplaceException } from './empty_live_index_replace_exception.ts';
import { liveCatalogFile } from './live_catalog_schema.ts';
import { liveChannelFromRow, liveChannelToRow } from './live_channel_row.ts';
import {
  adultClause,
  exactFtsMatchExpression,
  liveFtsMatchExpression,
  liveGroupFilterClause,
  liveNamePattern,
  liveQueryWords,
  partedFtsMatchExpression,
  type SqlCondition,
} from './live_search_query.ts';
import { plainSpelling } from './plain_channel_name.ts';

/** Of one search. */
export const MAX_FOUND_CHANNELS = 200;
/** Headings stand at their word: "##### FRANCE #####" before "France 2". Bars are in front of channels, too: "┃FR┃ TF1". */
const BY_NAME = `trim(name, '${DRAWN_MARKS.replace(/[│┃]/g, '')} ') COLLATE NOCASE`;
/** Mostly without what tells the versions of a channel apart: "TF1 HD". */
const WITHOUT_LAST_WORD = `rtrim(name, replace(name, ' ', ''))`;
/** The text that is searched begins with it; SQLite itself knows small letters only in ASCII. */
const LOWER_CASE_NAME = 'substr(search_text, 1, length(name))';
const LAST_CHARACTER = '\u{10ffff}';
const MAX_BEGINNING_ALIKE = 10;

export type LiveChannelSink = (channels: readonly LiveChannel[]) => Promise<void>;

export interface LiveChannelQuery {
  readonly text: string;
  readonly sourceIds: readonly string[];
  readonly groupKeys: ReadonlySet<string>;
  readonly includeAdult: boolean;
}

/** Ids that begin alike: how many they are, and the one in the middle. */
interface IdRange {
  readonly count: number;
  readonly middle: string;
}

/** The live channels of all sources. */
export class LiveCatalogDb extends SourceDatabase {
  constructor(access: SourceDatabaseAccess) {
    super(access, liveCatalogFile);
  }

  /** Replaces the channels of a source by those the writer hands over. None at all are refused, unless the old ones are gone. */
  async replaceSourceChannels(
    writer: (write: LiveChannelSink) => Promise<void>,
    sourceId: string,
    areGone: () => boolean = () => false,
  ): Promise<void> {
    const refusal = (existing: number): Error | undefined =>
      areGone() ? undefined : new EmptyLiveIndexReplaceException(sourceId, existing);
    await replaceSourceRows(this, { sourceId, order: 'asListed', refusal }, (write) =>
      writer((channels) => {
        const time = new Date().toISOString();
        return write(channels.map((channel) => liveChannelToRow(channel, sourceId, time)));
      }),
    );
  }

  async deleteSourceChannels(sourceId: string): Promise<void> {
    await deleteSourceRows(this, sourceId);
  }

  async hasChannels(sourceIds: readonly string[]): Promise<boolean> {
    if (sourceIds.length === 0) return false;
    const rows = await this.query(
      `SELECT 1 FROM live_channels WHERE source_id IN (${placeholders(sourceIds)}) LIMIT 1`,
      sourceIds,
    );
    return rows.length > 0;
  }

  async countBySources(sourceIds: readonly string[]): Promise<number> {
    if (sourceIds.length === 0) return 0;
    const [row] = await this.query(
      `SELECT COUNT(*) AS total FROM live_channels
       WHERE source_id IN (${placeholders(sourceIds)})`,
      sourceIds,
    );
    return (row && readNumber(row, 'total')) ?? 0;
  }

  /** Up to 200 channels that have all words, those called so first. */
  async search(query: LiveChannelQuery): Promise<LiveChannel[]> {
    const { sourceIds, groupKeys } = query;
    const text = query.text.trim();
    if (text === '' || sourceIds.length === 0 || groupKeys.size === 0) return [];
    await this.open();
    const words = liveQueryWords(text);
    if (this.ftsReady && words.length > 0) {
      const matching = (match: string): SqlCondition => ({
        sql: this.fullText.matchClause,
        values: [match],
      });
      const exact = exactFtsMatchExpression(words);
      let match = liveFtsMatchExpression(words);
      try {
        const found = await this.findChannels(
          query,
          matching(match),
          exact === undefined ? undefined : matching(exact),
        );
        if (found.length > 0) return found;
        match = partedFtsMatchExpression(words);
        return await this.findChannels(query, matching(match));
      } catch (error) {
        console.warn(
          `[Orvy][sqlite] live FTS5 query failed — falling back to LIKE. match="${match}" error=`,
          error,
        );
      }
    }
    return this.findChannels(query, {
      sql: 'search_text LIKE ?',
      values: [`%${plainSpelling(text.toLowerCase())}%`],
    });
  }

  /** By name; a group that sources write differently is one. */
  async groups(sourceIds: readonly string[]): Promise<LiveGroup[]> {
    if (sourceIds.length === 0) return [];
    const rows = await this.query(
      `SELECT group_key, MIN(group_name) AS name, COUNT(*) AS total, SUM(is_adult) AS adult_total
       FROM live_channels
       WHERE source_id IN (${placeholders(sourceIds)})
       GROUP BY group_key
       ORDER BY name COLLATE NOCASE`,
      sourceIds,
    );
    return rows.map((row) => ({
      key: readText(row, 'group_key') ?? UNGROUPED,
      name: trimChannelDecorations(readText(row, 'name') ?? UNGROUPED),
      channelCount: readNumber(row, 'total') ?? 0,
      adultChannelCount: readNumber(row, 'adult_total') ?? 0,
    }));
  }

  /** What a panel on this server said of its channels: the names of groups by their keys, and its time zone. */
  async panelBefore(
    sourceId: string,
    server: string,
  ): Promise<{ categories: ReadonlyMap<string, string>; timeZone?: string }> {
    const rows = await this.query(
      `SELECT group_key, MIN(group_name) AS name, MAX(catchup_source) AS time_zone FROM live_channels
       WHERE source_id = ? AND substr(stream_url, 1, length(?) + 1) = ? || '/'
       GROUP BY group_key`,
      [sourceId, server, server],
    );
    const categories = new Map(
      rows.map((row) => [readText(row, 'group_key') ?? '', readText(row, 'name') ?? UNGROUPED]),
    );
    const [timeZone] = rows.flatMap((row) => readText(row, 'time_zone') ?? []);
    return { categories, timeZone };
  }

  /** Numbered channels first. */
  async groupChannels(
    sourceIds: readonly string[],
    groupKey: string,
    limit: number,
    includeAdult = true,
  ): Promise<LiveChannel[]> {
    if (sourceIds.length === 0) return [];
    const rows = await this.query(
      `SELECT * FROM live_channels
       WHERE source_id IN (${placeholders(sourceIds)}) AND group_key = ?${adultClause(includeAdult)}
       ORDER BY channel_number IS NULL, channel_number, ${BY_NAME}
       LIMIT ?`,
      [...sourceIds, groupKey, limit],
    );
    return rows.map(liveChannelFromRow);
  }

  /** The keys of a source's groups as the source lists them: by their first channels. */
  async groupKeysAsListed(sourceId: string): Promise<readonly string[]> {
    const rows = await this.query(
      `SELECT group_key, MIN(channel_number) AS first_number, MIN(rowid) AS first_row
       FROM live_channels WHERE source_id = ? GROUP BY group_key
       ORDER BY first_number IS NULL, first_number, first_row`,
      [sourceId],
    );
    return rows.map((row) => readText(row, 'group_key') ?? UNGROUPED);
  }

  /** The first channels of a group as their source lists them. */
  async channelsAsListed(
    sourceId: string,
    groupKey: string,
    limit: number,
  ): Promise<readonly LiveChannel[]> {
    const rows = await this.query(
      `SELECT * FROM live_channels WHERE source_id = ? AND group_key = ?
       ORDER BY channel_number IS NULL, channel_number, rowid LIMIT ?`,
      [sourceId, groupKey, limit],
    );
    return rows.map(liveChannelFromRow);
  }

  /** Those that exist, in no order. */
  async channelsByIds(ids: readonly string[]): Promise<LiveChannel[]> {
    if (ids.length === 0) return [];
    const rows = await this.query(
      `SELECT * FROM live_channels WHERE id IN (${placeholders(ids)})`,
      ids,
    );
    return rows.map(liveChannelFromRow);
  }

  /** Reads the table from end to end, which is far quicker than row by row from the index of groups. */
  async channelsNamed(sourceId: string, names: readonly string[]): Promise<LiveChannel[]> {
    if (names.length === 0) return [];
    const rows = await this.query(
      `SELECT * FROM live_channels WHERE +source_id = ? AND name IN (${placeholders(names)})`,
      [sourceId, ...names],
    );
    return rows.map(liveChannelFromRow);
  }

  async idsBeginningWith(start: string): Promise<IdRange> {
    const range = [start, start + LAST_CHARACTER];
    const [row] = await this.query(
      `WITH total AS (SELECT COUNT(*) AS count FROM live_channels WHERE id >= ? AND id < ?)
       SELECT count, id FROM total, live_channels WHERE id >= ? AND id < ?
       ORDER BY id LIMIT 1 OFFSET (SELECT count / 2 FROM total)`,
      [...range, ...range],
    );
    if (!row) return { count: 0, middle: '' };
    return { count: readNumber(row, 'count') ?? 0, middle: readText(row, 'id') ?? '' };
  }

  /**
   * The channels whose ids begin so and don't go on with a digit: "…/7.ts" and "…/7?a=b", but not "…/71.ts". Of those
   * that begin alike only some: behind "…/play?id=" there may be all of a source.
   */
  async channelsBeginningWith(starts: readonly string[]): Promise<LiveChannel[]> {
    if (starts.length === 0) return [];
    const rows = await this.query(
      `WITH starts(start) AS (VALUES ${starts.map(() => '(?)').join()})
       SELECT DISTINCT live_channels.* FROM starts CROSS JOIN live_channels
       WHERE live_channels.rowid IN (
         SELECT rowid FROM live_channels
         WHERE (id >= start AND id < start || '0') OR (id >= start || ':' AND id < start || '~')
         LIMIT ${MAX_BEGINNING_ALIKE})`,
      starts,
    );
    return rows.map(liveChannelFromRow);
  }

  /** Several sources may use a number, and playlists give it to all versions of a channel. */
  async channelsByNumber(
    number: number,
    sourceIds: readonly string[],
    includeAdult = true,
  ): Promise<LiveChannel[]> {
    if (sourceIds.length === 0) return [];
    const rows = await this.query(
      `SELECT * FROM live_channels
       WHERE source_id IN (${placeholders(sourceIds)}) AND channel_number = ?${adultClause(includeAdult)}
       ORDER BY rowid
       LIMIT ${MAX_FOUND_CHANNELS}`,
      [...sourceIds, number],
    );
    return rows.map(liveChannelFromRow);
  }

  /** Where more are found than fit, those that also meet the second condition come first. */
  private async findChannels(
    { text, sourceIds, groupKeys, includeAdult }: LiveChannelQuery,
    condition: SqlCondition,
    preferred?: SqlCondition,
  ): Promise<LiveChannel[]> {
    const groups = liveGroupFilterClause(groupKeys, includeAdult);
    const rows = await this.query(
      `SELECT * FROM live_channels
       WHERE +source_id IN (${placeholders(sourceIds)})${groups.sql} AND ${condition.sql}
       ORDER BY ${preferred ? `${preferred.sql} DESC, ` : ''}${LOWER_CASE_NAME} LIKE ? DESC,
         length(${WITHOUT_LAST_WORD}), name COLLATE NOCASE
       LIMIT ${MAX_FOUND_CHANNELS}`,
      [
        ...sourceIds,
        ...groups.values,
        ...condition.values,
        ...(preferred?.values ?? []),
        liveNamePattern(liveQueryWords(text)),
      ],
    );
    return rows.map(liveChannelFromRow);
  }
}
