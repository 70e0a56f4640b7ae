import { readText } from '../../../platform/database/row_readers.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { EpgGuideTarget } from '../guides/epg_guide_target.ts';
import { EpgChannelMatchIndex } from './epg_channel_match_index.ts';

/** The guides that are asked, in their order, and whose channels each of them is for. */
export type AskedGuide = Pick<EpgGuideTarget, 'id' | 'sourceId'>;

/** A guide as live channels are looked up in it. */
export interface StoredGuide extends AskedGuide {
  readonly index: EpgChannelMatchIndex;
  /** The keys of its channels that have programmes. */
  readonly filledChannels: ReadonlySet<string>;
}

/** Names of a channel lie in one column, a line each. */
export function displayNamesIn(text = ''): string[] {
  return text.split('\n').filter((name) => name.trim() !== '');
}

export function readStoredGuides(
  database: SqlSession,
  guides: readonly AskedGuide[],
): Promise<StoredGuide[]> {
  return Promise.all(
    guides.map(async ({ id, sourceId }) => ({
      id,
      sourceId,
      index: await readIndex(database, id),
      filledChannels: await readFilledChannels(database, id),
    })),
  );
}

export async function readFilledChannels(
  database: SqlSession,
  guideId: string,
): Promise<ReadonlySet<string>> {
  const rows = await database.query(
    'SELECT DISTINCT channel_key FROM epg_programs WHERE guide_id = ?',
    [guideId],
  );
  return new Set(rows.map((row) => readText(row, 'channel_key') ?? ''));
}

async function readIndex(database: SqlSession, guideId: string): Promise<EpgChannelMatchIndex> {
  const rows = await database.query(
    'SELECT channel_id, display_names FROM epg_channels WHERE guide_id = ?',
    [guideId],
  );
  return new EpgChannelMatchIndex(
    rows.map((row) => ({
      channelKey: readText(row, 'channel_id') ?? '',
      displayNames: displayNamesIn(readText(row, 'display_names')),
    })),
  );
}
