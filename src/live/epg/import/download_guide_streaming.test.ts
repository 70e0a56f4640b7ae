/*
 * Runs the download job against a made-up host that answers 200 with a body whose first read
 * rejects, and checks which error comes out.
 */
import { expect, test } from 'vitest';
import { createThreadDatabases } from '../../../../host/databases/databases.ts';
import { classifySourceError } from '../../../core/errors/classify_source_error.ts';
import type { Host } from '../../../platform/host/host.ts';
import { downloadGuideStreaming } from './download_guide_streaming.ts';

test('a guide that stops arriving fails with a time-out of its own', async () => {
  const body = new ReadableStream<Uint8Array>({
    pull: () => Promise.reject(new DOMException('The next part took too long', 'TimeoutError')),
  });
  const http = { send: async () => ({ status: 200, url: '', headers: {}, body }) };
  const request = {
    guideId: 'a',
    address: 'http://guide.test/',
    databasePath: ':memory:',
    fetchedAtMs: 0,
    userAgent: 'tv',
  };
  // The databases are real, because the job opens one and creates its temporary table before it
  // asks for the guide.
  const host = { http, databases: await createThreadDatabases() } as unknown as Host;
  const { signal } = new AbortController();
  const failure: unknown = await downloadGuideStreaming
    .run(host, request, () => {}, signal)
    .catch((error: unknown) => error);
  // The text shows that the error was replaced on its way, as the stream's own message lacks it.
  expect(String(failure)).toContain('EPG_STREAM_STALL');
  expect(classifySourceError(failure)).toBe('TIMEOUT');
});
