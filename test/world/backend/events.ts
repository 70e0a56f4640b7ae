/*
 * Holds an event stream open for each device that asks, and sends a bump when the records of its
 * account have moved on. Nobody calls the stream: it looks at lastSeq again and again, and counts
 * itself in the session while it is open.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { StandInServer } from '../stand_in_server.ts';
import type { BackendSession, BackendSessions } from './sessions.ts';

const LOOK_EVERY_MS = 100;
const NOTHING = new Uint8Array();

/** Tells each device at once that something of its account changed. */
export function serveEvents(server: StandInServer, sessions: BackendSessions): void {
  server.serve(
    '/v1/sync/events',
    sessions.guard((_, session) => ({
      headers: { 'content-type': 'text/event-stream' },
      body: bumpsOf(session),
    })),
  );
}

async function* bumpsOf(session: BackendSession): AsyncGenerator<Uint8Array> {
  const { records } = session.account;
  session.streams++;
  try {
    yield Buffer.from(': hello\n\n');
    for (let known = records.lastSeq; ; known = records.lastSeq) {
      // Only a write finds out that the device is gone.
      while (records.lastSeq === known) {
        // Without ref: false this timer would keep the process alive.
        await wait(LOOK_EVERY_MS, undefined, { ref: false });
        yield NOTHING;
      }
      // Changes between two looks share one bump: from 5 to 8 only seq 8 is told.
      const bump = { type: 'bump', seq: records.lastSeq, scope: 'account' };
      yield Buffer.from(`event: bump\ndata: ${JSON.stringify(bump)}\n\n`);
    }
  } finally {
    // Also runs when the reader ends the generator early.
    session.streams--;
  }
}
