/*
 * Lets devices catch up with the records of an account and send their own changes. A device reads
 * a snapshot page by page, and the last page's cursor leads on to the changes route, which then
 * tells only what is newer. Cursors carry the whole reading position, so the server keeps none for
 * each device. Mutations are settled one after another, and their results are kept for repeated
 * requests.
 */
import type { Answer, StandInServer } from '../stand_in_server.ts';
import { bodyOf, jsonAnswer } from './answers.ts';
import type { BackendManner } from './manner.ts';
import { type Mutation, type MutationResult, settleMutation } from './mutations.ts';
import type { StoredRecord } from './records.ts';
import type { BackendSessions } from './sessions.ts';

/** What a cursor tells the backend; clients can't read it. */
interface Position {
  /**
   * Compared with the current run by the changes route, so that a restart makes older cursors
   * worthless there.
   */
  readonly run: number;
  /**
   * Numbers count for the whole account, but each profile sees its own part, so a cursor is good
   * for one profile only.
   */
  readonly profileId: string;
  /** All changes up to this one are known. */
  readonly after: number;
  /** Of a snapshot: the last change before its first page. */
  readonly begun?: number;
}

/** Something that only later clients know. */
const HOLOGRAM = { kind: 'hologram', identity: { id: 1 }, op_id: 'unheard-of', status: 'melted' };

/** Keeps the devices of an account in step. */
export class BackendSync {
  private run = 1;
  /** By the id of the change: one that is sent again gets the same answer. */
  private readonly settled = new Map<string, MutationResult>();

  constructor(
    private readonly sessions: BackendSessions,
    private readonly manner: BackendManner,
  ) {}

  /** No cursor is worth anything any more: all devices must read everything anew. */
  restart(): void {
    this.run++;
  }

  serveOn(server: StandInServer): void {
    server
      .serve(
        '/v1/sync/changes',
        this.sessions.guardProfile(({ query }, { account, profile }) => {
          const start: Position = { run: this.run, profileId: profile.id, after: 0 };
          const from = readCursor(query.get('cursor')) ?? start;
          const isOurs = from.run === this.run && from.profileId === profile.id;
          // A cursor with begun comes from an unfinished snapshot: going on from it here would
          // miss the records on the pages not yet read.
          if (!isOurs || from.begun !== undefined)
            return this.answer('changes', [], { reset: true });
          const news = account.records.of(profile.id).filter(({ seq }) => seq > from.after);
          const page = this.firstOf(news, query);
          // Records come in the order of their numbers, so the last one on the page has the
          // highest. An empty page leaves the position where it was.
          const after = page.at(-1)?.seq ?? from.after;
          const cursor = writeCursor({ ...from, after });
          return this.answer('changes', page.map(changeOf), {
            cursor,
            has_more: page.length < news.length,
          });
        }),
      )
      .serve(
        '/v1/sync/snapshot',
        this.sessions.guardProfile(({ query }, { account, profile }) => {
          const all = account.records.of(profile.id);
          // Say the records are 1 to 5 and the first page ends at 2. If record 1 then changes, it
          // becomes 6, but the final cursor still says 5, so the changes route tells of 6 and
          // nothing is missed.
          const begun = all.at(-1)?.seq ?? 0;
          const start = { run: this.run, profileId: profile.id, after: 0, begun };
          const from = readCursor(query.get('cursor')) ?? start;
          // Deleted records are left out, as a device that reads a snapshot starts from nothing.
          const left = all.filter(({ seq, data }) => seq > from.after && data);
          const page = this.firstOf(left, query);
          const hasMore = page.length < left.length;
          // The next changes begin where the snapshot began: some came while it was read.
          const next = hasMore
            ? { ...from, after: page.at(-1)?.seq ?? 0 }
            : { ...from, after: from.begun ?? 0, begun: undefined };
          // On the last page begun is undefined, which JSON leaves out, and so the changes route
          // accepts the cursor.
          return this.answer('items', page.map(changeOf), {
            cursor: writeCursor(next),
            has_more: hasMore,
          });
        }),
      )
      .serve(
        '/v1/sync/mutations',
        this.sessions.guardProfile((request, { account, profile }) => {
          const { ops = [] } = bodyOf(request) as { ops?: readonly Mutation[] };
          const device = String(request.headers['x-orvy-device-id'] ?? '');
          const results = ops.map((op) => {
            // The user's id is part of the key because devices choose the op ids, and two accounts
            // may choose the same.
            const key = `${account.user.id}/${op.op_id}`;
            const result =
              this.settled.get(key) ?? settleMutation(account.records, profile.id, op, device);
            this.settled.set(key, result);
            return result;
          });
          return this.answer('results', results, { cursor: 'of no use' });
        }),
      )
      .serve(
        '/v1/sync/devices',
        this.sessions.guard((_, session) => {
          // Needs guard and not guardProfile: the latter passes a copy of the session, which would
          // never equal a listed one, and no device would be current.
          const devices = this.sessions.of(session.account).map((device) => ({
            device_id: device.deviceId,
            label: device.deviceName,
            first_seen_at: device.firstSeenAt,
            last_seen_at: device.lastSeenAt,
            online: device.streams > 0,
            current: device === session,
          }));
          return jsonAnswer({ devices });
        }),
      );
  }

  private firstOf(records: readonly StoredRecord[], query: URLSearchParams): StoredRecord[] {
    // The smaller number wins: 500 asked for with a page size of 100 gives 100. Clients must send
    // a limit, since a missing one counts as 0.
    return records.slice(0, Math.min(Number(query.get('limit')), this.manner.pageSize));
  }

  private answer(list: string, items: readonly object[], members: object): Answer {
    // The extra item is added after paging, so it affects neither the cursor nor has_more.
    const all = this.manner.isTalkative ? [HOLOGRAM, ...items] : items;
    return jsonAnswer(this.manner.word({ [list]: all, ...members }));
  }
}

/**
 * Only missing data means deleted; an empty object is a record that still exists.
 */
function changeOf({ kind, identity, data, updatedAt, originDevice, seq }: StoredRecord) {
  return {
    kind,
    identity,
    deleted: data === undefined,
    updated_at: updatedAt,
    data,
    origin_device: originDevice,
    seq,
  };
}

function readCursor(text: string | null): Position | undefined {
  return text ? (JSON.parse(Buffer.from(text, 'base64url').toString()) as Position) : undefined;
}

/**
 * This alphabet has no plus, slash or padding, so a cursor fits into a query as it is.
 */
function writeCursor(position: Position): string {
  return Buffer.from(JSON.stringify(position)).toString('base64url');
}
