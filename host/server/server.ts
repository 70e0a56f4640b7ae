import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Host } from '../../src/platform/host/host.ts';
import { EntryTokens } from './entry_tokens.ts';
import { addressOf, closeServer, listenOnLoopback, portOf } from './loopback_server.ts';
import { PageAccess } from './page_access.ts';
import { answerPageFile } from './page_files.ts';
import { PageSocket } from './page_socket.ts';
import { StreamServer } from './stream_server.ts';

const OWN_PORTS = 'http://127.0.0.1:*';

const SAFETY_HEADERS = {
  'content-security-policy': [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self' 'unsafe-inline'",
    `img-src 'self' data: blob: ${OWN_PORTS}`,
    `media-src 'self' blob: ${OWN_PORTS}`,
    `connect-src 'self' blob: data: ${OWN_PORTS}`,
    "font-src 'self' data:",
    "worker-src 'self' blob:",
    "manifest-src 'self'",
    "base-uri 'none'",
    "form-action 'self'",
    "frame-ancestors 'none'",
  ].join('; '),
  'cross-origin-opener-policy': 'same-origin',
  'cross-origin-resource-policy': 'same-origin',
  'referrer-policy': 'no-referrer',
  'x-content-type-options': 'nosniff',
};

const REFUSAL = `Orvy only answers its own window. Open the address that Orvy printed last when it started; each works once.

Orvy ne répond qu'à sa propre fenêtre. Ouvre la dernière adresse affichée au démarrage d'Orvy ; chacune ne sert qu'une fois.
`;

export interface ServerOptions {
  /** Where the built page lies. */
  readonly pageFolder: string;
  /** 0 or none takes any free port. */
  readonly port?: number;
  /** Taken instead of any other free one. */
  readonly usualPort?: number;
  /** Told when a page has come and when the last one is gone; a reload is both. */
  readonly onPage?: (present: boolean) => void;
}

export interface PageServer {
  readonly port: number;
  /** For the services of the host that listen on ports of their own. */
  readonly access: PageAccess;
  /** From now on pages can use this host. */
  serve(host: Host): void;
  /** An address that lets a browser in once and leads to a page of ours. */
  newAddress(page?: string): string;
  /** Ends all addresses that let nobody in so far. */
  endAddresses(): void;
  /** Ends the page's connection and waits until all it had is given back. The host stays open. */
  close(): Promise<void>;
}

/** Serves the page and its host to this machine only, and there only to our own window. */
export async function startServer(options: ServerOptions): Promise<PageServer> {
  const tokens = new EntryTokens();
  const listen = (on?: number) =>
    listenOnLoopback((request, response) => void answer(request, response), on);
  const server = options.port
    ? await listen(options.port)
    : await listen(options.usualPort).catch(() => listen());
  const port = portOf(server);
  const access = PageAccess.forPage(port);
  const streams = await StreamServer.start(access);
  let pages: PageSocket | undefined;

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    for (const [name, value] of Object.entries(SAFETY_HEADERS)) response.setHeader(name, value);
    const { pathname, searchParams } = addressOf(request);
    const token = searchParams.get('token');
    const page = token !== null && access.isAddressed(request) ? tokens.use(token) : undefined;
    if (page !== undefined) {
      response.setHeader('set-cookie', `${access.cookie}; Path=/; HttpOnly; SameSite=Strict`);
      moveOn(request, response, `${page}#${access.keys.key}`);
    } else if (!access.admits(request)) {
      response.writeHead(403, { 'content-type': 'text/plain; charset=utf-8' }).end(REFUSAL);
    } else if (token !== null) {
      moveOn(request, response, '/');
    } else {
      await answerPageFile(options.pageFolder, pathname, response);
    }
  }

  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    const asked = access.askedFor(request);
    if (pages && asked?.pathname === '/host') {
      const { searchParams } = asked;
      const visitor = { id: searchParams.get('page') ?? '', returns: searchParams.has('returns') };
      pages.accept(visitor, request, connection, head);
    } else {
      // Nobody else listens any more when the refused one breaks off.
      connection.on('error', () => undefined);
      connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
    }
  });

  return {
    port,
    access,
    serve(host) {
      pages = new PageSocket(host, streams, (present) => options.onPage?.(present));
    },
    newAddress: (page = '/') => `${access.pageOrigin}/?token=${tokens.create(page)}`,
    endAddresses: () => tokens.end(),
    async close() {
      await pages?.close();
      await Promise.all([closeServer(server), streams.close()]);
    },
  };
}

function moveOn({ headers }: IncomingMessage, response: ServerResponse, page: string): void {
  if (headers['sec-fetch-site'] === 'none') {
    response.writeHead(303, { location: page, 'cache-control': 'no-store' }).end();
    return;
  }
  // A strict cookie doesn't come along when a clicked link redirects, but when a page moves on.
  response.writeHead(200, {
    'content-type': 'text/html; charset=utf-8',
    'cache-control': 'no-store',
  });
  response.end(
    `<!doctype html><meta http-equiv="refresh" content="0;url=${page}"><style>html{background:#05060a}</style>`,
  );
}
