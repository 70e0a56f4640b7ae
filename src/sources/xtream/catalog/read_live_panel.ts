import type { JsonObject } from '../../../platform/json/json_object.ts';
import { isUnknownList } from '../client/response_errors.ts';
import type { XtreamClient } from '../client/xtream_client.ts';
import { type CategoryNames, categoryNamesOf } from './category_names.ts';
import type { LivePanel } from './live_channel_of.ts';

const KEEP_MS = 120_000;

/** Groups that the panel doesn't name are called as before: now and then it names none. */
export async function readLivePanel(
  client: XtreamClient,
  namesBefore: CategoryNames = new Map(),
): Promise<LivePanel> {
  return {
    categories: new Map([...namesBefore, ...categoryNamesOf(await liveCategories(client))]),
    timeZone: await client.getTimeZone(),
  };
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
