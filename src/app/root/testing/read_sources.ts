import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { readLines } from '../../../../host/preferences/preference_lines.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { ACCOUNT_KEY_PREFIX, GUEST_KEY } from '../../../sources/store/storage_keys.ts';

/** Whether a device has read all its sources, and has programmes for the channels of its panels. */
export async function hasReadSources(dataFolder: string): Promise<boolean> {
  const sources = await storedSources(dataFolder);
  const matches = countMatchedChannels(dataFolder);
  return (
    sources.length > 0 &&
    sources.every(({ lastIndexedAt }) => lastIndexedAt) &&
    sources.every(({ id, type }) => type !== 'xtream' || String(id) in matches)
  );
}

/**
 * How many channels of each source have a guide. The app looks once nothing is left to read, neither
 * sources nor guides.
 */
export function countMatchedChannels(dataFolder: string): Record<string, number> {
  let database: Sqlite.Database | undefined;
  try {
    database = new Sqlite(join(dataFolder, 'support/orvy_epg/epg.db'), { readonly: true });
    const rows = database
      .prepare<[], [string, number]>(
        'SELECT source_id, count(*) FROM epg_channel_match GROUP BY source_id',
      )
      .raw()
      .all();
    return Object.fromEntries(rows);
  } catch {
    return {}; // The app has yet to make the file, or its tables.
  } finally {
    database?.close();
  }
}

async function storedSources(dataFolder: string): Promise<JsonObject[]> {
  const { values } = readLines(await readFile(join(dataFolder, 'preferences.jsonl')));
  return [...values]
    .filter(([key]) => key === GUEST_KEY || key.startsWith(ACCOUNT_KEY_PREFIX))
    .flatMap(([, list]) => JSON.parse(String(list)) as JsonObject[])
    .filter(({ type, isActive }) => isActive && type !== 'stremio');
}
