/*
 * Speaks to the backend's sync routes: it reads changes or a full snapshot page by page, posts
 * queued ops, lists the account's devices and opens the event stream. Both kinds of page go
 * through one private request, which sends the caller's cursor and turns the answer into typed
 * records with the cursor for the next page. Lists in answers are read leniently, so an item that
 * can't be made out is dropped and the others stay. Nothing but the client is kept between calls:
 * the caller holds the cursor and decides when to go on.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { isSuccess } from '../../core/backend/read_answer.ts';
import { SyncCursor } from '../../core/outbox/sync_cursor.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import { SyncAction, type SyncOp } from '../../core/outbox/sync_op.ts';
import type { HttpLimits, HttpResponse } from '../../platform/host/http.ts';
import { dropBody } from '../../platform/http/read_body.ts';
import {
  isJsonObject,
  type JsonObject,
  listMember,
  optionalText,
} from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type AccountDevice, parseAccountDevice } from './account_device.ts';
import { SyncChangeRecord } from './sync_change_record.ts';
import { SyncMutationResult } from './sync_mutation_result.ts';

const PAGE_SIZE = 200;
/**
 * A chunk may take 24 hours (86,400,000 ms) to come, since a stream without news is silent and not
 * broken. Connecting and the head keep short limits, so a backend that doesn't answer is still
 * noticed.
 */
const EVENT_LIMITS: HttpLimits = { connectMs: 10_000, headMs: 30_000, chunkMs: 24 * 3_600_000 };
const KINDS = SyncEntity.values.map((entity) => SyncEntity.textOf(entity)).join(',');

export interface SyncChangePage {
  /** Where the next page begins. */
  readonly cursor: SyncCursor;
  /**
   * May be empty while `hasMore` is true, because unknown items are dropped after paging. Go by
   * `hasMore`, not by the length.
   */
  readonly items: readonly SyncChangeRecord[];
  readonly hasMore: boolean;
  /** The backend can't tell what changed: all must be read anew. */
  readonly reset: boolean;
}

/** What the backend keeps in step between the devices of an account. */
export class SyncApi {
  constructor(private readonly client: ApiClient) {}

  /** What changed since the cursor, also on this device. */
  fetchChanges(cursor: SyncCursor, signal?: AbortSignal): Promise<SyncChangePage> {
    return this.fetchPage('/v1/sync/changes', cursor, 'changes', signal);
  }

  /** All there is. */
  fetchSnapshot(cursor: SyncCursor, signal?: AbortSignal): Promise<SyncChangePage> {
    return this.fetchPage('/v1/sync/snapshot', cursor, 'items', signal);
  }

  async postMutations(
    ops: readonly SyncOp[],
    signal?: AbortSignal,
  ): Promise<readonly SyncMutationResult[]> {
    const body = { ops: ops.map(syncOpToJson) };
    const options = { authenticated: true, signal };
    const answer = await this.client.postJson('/v1/sync/mutations', body, options);
    // Of no use here, but a wrong one tells that this is another document.
    optionalText(answer, 'cursor');
    // Can be shorter than `ops`, as unreadable results are left out, so a result must not be
    // matched to its op by position.
    return readItems(answer, 'results', SyncMutationResult.fromJson);
  }

  async devices(): Promise<readonly AccountDevice[]> {
    const answer = await this.client.getJson('/v1/sync/devices', { authenticated: true });
    return readItems(answer, 'devices', parseAccountDevice);
  }

  /** A stream of lines that tell of changes. It may be silent for hours. */
  async openEvents(signal: AbortSignal): Promise<HttpResponse> {
    const { client } = this;
    const url = await client.resolveUri('/v1/sync/events');
    const response = await client.sendAuthenticated((headers) =>
      client.httpClient.send(
        {
          url,
          headers: { ...headers, Accept: 'text/event-stream' },
          limits: EVENT_LIMITS,
          maxRedirects: 0,
          ownConnection: true,
        },
        signal,
      ),
    );
    const { status } = response;
    if (isSuccess(status)) return response;
    // Nobody else gets to see this response, so its body is disposed of here. On success the body
    // is left unread for the caller.
    await dropBody(response);
    throw new OrvyApiException(`HTTP_${status}`, 'Event stream refused', { status });
  }

  private async fetchPage(
    path: string,
    { value }: SyncCursor,
    list: string,
    signal?: AbortSignal,
  ): Promise<SyncChangePage> {
    // Without a cursor value the parameter is left out altogether, which asks for the first page.
    const query = { ...(value && { cursor: value }), kinds: KINDS, limit: String(PAGE_SIZE) };
    const answer = await this.client.getJson(path, { query, authenticated: true, signal });
    return {
      cursor: new SyncCursor(optionalText(answer, 'cursor')),
      items: readItems(answer, list, SyncChangeRecord.fromJson),
      hasMore: answer.has_more === true,
      reset: answer.reset === true,
    };
  }
}

export const syncApiProvider = provider((ref) => new SyncApi(ref.watch(apiClientProvider)));

function syncOpToJson({ opId, entity, action, identity, data }: SyncOp): JsonObject {
  return {
    op_id: opId,
    kind: SyncEntity.textOf(entity),
    action: SyncAction.textOf(action),
    identity: identity.values,
    ...(data && { data }),
  };
}

/** What this version doesn't know is left out. */
function readItems<Item>(
  answer: JsonObject,
  list: string,
  read: (json: JsonObject) => Item | undefined,
): Item[] {
  // `map` also hands the index to `read`, so a reader with a second parameter would receive it.
  return listMember(answer, list)
    .filter(isJsonObject)
    .map(read)
    .filter((item) => item !== undefined);
}
