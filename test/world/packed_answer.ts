import { gzipSync } from 'node:zlib';
import type { Answer, ReceivedRequest } from './stand_in_server.ts';

/** Gzip for those who ask for it, as most servers do. */
export function packedAnswer({ headers }: ReceivedRequest, body: string | Uint8Array): Answer {
  if (!headers['accept-encoding']?.includes('gzip')) return { body };
  // Some write it like this.
  return { headers: { 'content-encoding': 'GZIP' }, body: gzipSync(body) };
}
