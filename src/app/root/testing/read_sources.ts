import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { readLines } from '../../../../host/preferences/preference_lines.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { ACCOUNT_KEY_PREFIX, GUEST_KEY } from '../../../sources/store/storage_keys.ts';

/** Whether a device has read all its sources, and has programmes for the channels of its panels. */
export async function hasReadSources(dataFolder: string): Promise<boolean> {
  const sources = await storedSources(dataFolder);
  const panels = sources.filter(({ type }) => type === 'xtream');
  return (
    sources.length > 0 &&
    sources.every(({ lastIndexedAt }) => lastIndexedAt) &&
    (panels.length === 0 || hasMatchedChannels(dataFolder, panels.length))
  );
}

async function storedSources(dataFolder: string): Promise<JsonObject[]> {
  const { values } = readLines(await readFile(join(dataFolder, 'preferences.jsonl')));
  return [...values]
    .filter(([key]) => key === GUEST_KEY || key.startsWith(ACCOUNT_KEY_PREFIX))
    .flatMap(([, list]) => JSON.parse(String(list)) as JsonObject[])
    .filter(({ type, isActive }) => isActive && type !== 'stremio');
}

/** Channels are matched once nothing is left to read, neither sources nor guides. */
function hasMatchedChannels(dataFolder: string, panelCount: number): boolean {
  let database: Sqlite.Database | undefined;
  try {
    database = new Sqlite(join(dataFolder, 'support/orvy_epg/epg.db'), { readonly: true });
    const count = 'SELECT count(DISTINCT source_id) FROM epg_channel_match';
    return Number(database.prepare(count).pluck().get()) >= panelCount;
  } catch {
    return false; // The app has yet to make the file, or its tables.
  } finally {
    database?.close();
  }
}
