import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket as NodeSocket } from 'ws';
import { startServer } from '../../../../host/server/server.ts';
import type { PageServer } from '../../../../host/server/server.ts';
import type { Host } from '../../host/host.ts';
import type { ConnectionMeans } from '../connect_host.ts';

export interface ServedHost {
  readonly server: PageServer;
  /** Told whenever a page comes or the last one is gone. */
  readonly presence: readonly boolean[];
  /** What a page of ours has: the cookie, sent as a browser does. */
  enter(): ConnectionMeans & { readonly sockets: readonly NodeSocket[] };
  close(): Promise<void>;
}

/** A host on a real port, with only those services that a test needs. */
export async function serveHost(services: Partial<Host>): Promise<ServedHost> {
  const pageFolder = await mkdtemp(join(tmpdir(), 'orvy-page-'));
  await writeFile(join(pageFolder, 'index.html'), '<title>Orvy</title>');
  const presence: boolean[] = [];
  const server = await startServer({ pageFolder, onPage: (present) => presence.push(present) });
  server.serve({ listen: () => () => undefined, ...services } as Host);

  return {
    server,
    presence,
    enter() {
      const headers = { cookie: server.access.cookie, origin: server.access.pageOrigin };
      const sockets: NodeSocket[] = [];
      return {
        sockets,
        openSocket(path) {
          const address = `${server.access.originAt(server.port)}${path}`;
          const socket = new NodeSocket(address.replace('http', 'ws'), { headers });
          sockets.push(socket);
          return socket as unknown as WebSocket;
        },
        fetch: (address, options) =>
          fetch(new URL(address as string, server.access.pageOrigin), { ...options, headers }),
        reload: () => undefined,
        wait: () => new Promise((resolve) => setImmediate(resolve)),
      };
    },
    async close() {
      await server.close();
      await rm(pageFolder, { recursive: true });
    },
  };
}
