/*
 * Grants leave to play and refuses it while another device holds a lease that stands in the way.
 * The routes share one map of leases: a start adds one, heartbeats push its end back, and a stop
 * removes it. No timer clears the map; a lease that ran out is noticed when a request comes across
 * it.
 */
import type { StandInServer } from '../stand_in_server.ts';
import type { BackendAccount } from './account.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import type { BackendSessions } from './sessions.ts';

/** Some heartbeats may get lost. */
const LIFETIME_MS = 40_000;
/**
 * For /v1/playback/lease/lease-3/stop the groups are lease-3 and stop.
 */
const OF_LEASE = /^\/v1\/playback\/lease\/([^/]+)\/(heartbeat|stop)$/;

interface Lease {
  readonly account: BackendAccount;
  readonly sessionId: number;
  /** What another device is told. */
  readonly holder: { readonly device: string; readonly profile: string };
  readonly sourceId: unknown;
  readonly expiresAt: Date;
}

/** Leave to play: for one device at a time where the account, or the source, wants it so. */
export function serveLeases(server: StandInServer, sessions: BackendSessions): void {
  const leases = new Map<string, Lease>();
  let count = 0;

  server
    .serve(
      '/v1/playback/lease/start',
      sessions.guardProfile((request, { id: sessionId, account, profile, deviceName }) => {
        const { playback_kind, source_id } = bodyOf(request);
        // Has to come before the search below, or a device would be refused because of its own
        // last lease. A Map allows deleting while it is being walked through.
        for (const [id, lease] of leases) {
          // A device has one player, and one that fell silent plays no more.
          if (lease.sessionId === sessionId || lease.expiresAt < new Date()) leases.delete(id);
        }
        const others = [...leases.values()].filter((lease) => lease.account === account);
        // With the limit of the account on, any lease left is in the way. Otherwise it must be for
        // the same source, and that source must be for one device: someone playing from source A
        // does not stop a start from source B.
        const busy = others.find(({ sourceId }) => {
          if (account.settings.limit_playback_to_one_device_at_a_time) return true;
          return sourceId === source_id && isForOneDevice(account, source_id);
        });
        if (busy) {
          return refusal(409, 'PLAYBACK_CONFLICT', 'Another device is playing', busy.holder);
        }
        const id = `lease-${++count}`;
        const holder = { device: deviceName, profile: profile.name };
        const expiresAt = inTime();
        // Only a start that met no conflict gets here, so a refused one leaves no lease behind.
        leases.set(id, { account, sessionId, holder, sourceId: source_id, expiresAt });
        return jsonAnswer({ lease_id: id, playback_kind, source_id, expires_at: expiresAt });
      }),
    )
    .serve(
      OF_LEASE,
      sessions.guard(({ path }, { account }) => {
        const [, id = '', what] = OF_LEASE.exec(path) ?? [];
        const lease = leases.get(id);
        // An unknown id gives undefined, which is no account, so it gets the same 404 as a lease
        // of somebody else or one that ran out. A device then has to start anew.
        if (lease?.account !== account || lease.expiresAt < new Date()) {
          return refusal(404, 'NOT_FOUND', 'No such lease');
        }
        if (what === 'stop') leases.delete(id);
        else leases.set(id, { ...lease, expiresAt: inTime() });
        return { status: 204 };
      }),
    );
}

function isForOneDevice({ records }: BackendAccount, sourceId: unknown): boolean {
  const source = records.find('', { kind: 'source', identity: { source_id: sourceId } });
  // Only a true that was stored counts; a source without a record or without data may play on
  // several devices.
  return source?.data?.enforce_single_device_playback === true;
}

function inTime(): Date {
  // Counted from now, not from the old end: a heartbeat at 12:00:30 makes the lease last until
  // 12:01:10.
  return new Date(Date.now() + LIFETIME_MS);
}
