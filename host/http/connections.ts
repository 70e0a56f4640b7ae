import { Agent as HttpAgent } from 'node:http';
import { Agent as HttpsAgent } from 'node:https';

// After Node's 250 ms a slow server would lose to another of its addresses that can't be reached at all.
const CONNECT = { autoSelectFamilyAttemptTimeout: 1_500 };
const KEPT = { ...CONNECT, keepAlive: true, maxFreeSockets: 4, timeout: 5_000 };
const OWN = { ...CONNECT, keepAlive: false };

/** Connections that are kept for a few seconds, and those that serve one request only. */
export class Connections {
  private readonly kept = { http: new HttpAgent(KEPT), https: new HttpsAgent(KEPT) };
  private readonly own = { http: new HttpAgent(OWN), https: new HttpsAgent(OWN) };

  agentFor(scheme: 'http' | 'https', own: boolean): HttpAgent {
    return (own ? this.own : this.kept)[scheme];
  }

  close(): void {
    for (const agent of [...Object.values(this.kept), ...Object.values(this.own)]) agent.destroy();
  }
}
