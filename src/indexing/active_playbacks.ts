/*
 * Asks the backend which sources the account's devices play, and turns the answer into source ids
 * that are each marked as played here or elsewhere. The question has a time limit. A late answer,
 * a failed request and a malformed answer all end as an empty list, so callers need no error
 * handling but can't tell "nothing plays" from "unknown".
 */
import { apiClientProvider } from '../core/backend/api_client_provider.ts';
import { limitWait } from '../core/environment/limit_wait.ts';
import { timerProvider } from '../core/environment/timer.ts';
import { readCurrentAccountId } from '../core/session/user_scope.ts';
import { isJsonObject, type JsonObject, optionalText } from '../platform/json/json_object.ts';
import type { Reader } from '../platform/providers/providers.ts';
import { SourceSyncTimings } from './source_sync_timings.ts';

/** A source that some device of the account plays. */
export interface ActivePlayback {
  readonly sourceId: string;
  /** That device is this one. */
  readonly current: boolean;
}

/** What the account plays now, as far as the backend can be asked. */
export async function readActivePlaybacks(providers: Reader): Promise<readonly ActivePlayback[]> {
  try {
    // Without the await, a rejection would leave the function past the catch.
    return await limitWait(
      providers.read(timerProvider),
      SourceSyncTimings.activePlaybacksLimitMs,
      askBackend(providers),
    );
  } catch (error) {
    const type = error instanceof Error ? error.name : typeof error;
    console.log(`[Orvy][index] active playbacks unknown: ${type}`);
    return [];
  }
}

async function askBackend(providers: Reader): Promise<ActivePlayback[]> {
  if ((await readCurrentAccountId(providers)) === undefined) return [];
  const client = providers.read(apiClientProvider);
  const answer = await client.getJson('/v1/sync/devices', { authenticated: true });
  // A missing or null list counts as empty; another value that is no array fails and ends in the
  // catch of readActivePlaybacks.
  const playbacks = answer['active_playbacks'] ?? [];
  if (!Array.isArray(playbacks)) throw new TypeError('The active playbacks are no list.');
  return (playbacks as unknown[]).filter(isJsonObject).flatMap(parseActivePlayback);
}

function parseActivePlayback(json: JsonObject): ActivePlayback[] {
  // Not kept, but of another kind they spoil the answer.
  for (const name of ['device_id', 'device_name']) optionalText(json, name);
  const { source_id: sourceId, current } = json;
  // An entry without a usable id is dropped alone, since flatMap adds nothing for an empty array.
  if (typeof sourceId !== 'string' || sourceId === '') return [];
  return [{ sourceId, current: current === true }];
}
