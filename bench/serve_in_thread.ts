import { once } from 'node:events';
import { Worker } from 'node:worker_threads';

const SERVER = `
  const { parentPort, workerData } = require('node:worker_threads');
  const server = require('node:http').createServer((_request, response) => response.end(workerData));
  server.listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port));
`;

/** Answers every request with the same bytes, in a thread of its own: its work isn't the app's. */
export async function serveInThread(
  body: Uint8Array,
): Promise<{ readonly url: string; close(): Promise<unknown> }> {
  const server = new Worker(SERVER, { eval: true, workerData: body });
  const [port] = (await once(server, 'message')) as [number];
  return { url: `http://127.0.0.1:${port}`, close: () => server.terminate() };
}
