import type { JsonObject } from '../../../platform/json/json_object.ts';
import { isUnknownList } from '../client/response_errors.ts';
import type { XtreamClient } from '../client/xtream_client.ts';
import { categoryNamesOf } from './category_names.ts';
import type { LivePanel } from './live_channel_of.ts';

const KEEP_MS = 120_000;

/** What the panel doesn't say stays as before: now and then it names no groups, or is too busy to tell its time zone. */
export async function readLivePanel(
  client: XtreamClient,
  before: LivePanel = { categories: new Map() },
): Promise<LivePanel> {
  return {
    categories: new Map([...before.categories, ...categoryNamesOf(await liveCategories(client))]),
    timeZone: await timeZoneOf(client, before),
  };
}

/** Asked only once: a reading doesn't wait for it, and whoever replays a programme asks again. */
async function timeZoneOf(client: XtreamClient, before: LivePanel): Promise<string | undefined> {
  try {
    // Panels that never name one mostly go by UTC.
    return (await client.getTimeZone()) ?? before.timeZone ?? 'UTC';
  } catch {
    return before.timeZone;
  }
}

/** Not all panels group their channels. */
async function liveCategories(client: XtreamClient): Promise<readonly JsonObject[]> {
  try {
    return await client.getList('get_live_categories', { keepMs: KEEP_MS });
  } catch (error) {
    if (isUnknownList(error)) return [];
    throw error;
  }
}
