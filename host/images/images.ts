/*
 * Serves cached pictures to the page from a loopback server that starts when its origin is first
 * asked for. A request passes the access check, its address is turned back into an `ImageRequest`,
 * and the cache supplies the bytes, whose type is worked out anew for the response. A prefetch
 * takes the same way through the cache without a response. Closing aborts prefetches, then closes
 * the server and last the cache that it reads from.
 */
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { HostImages, ImageRequest } from '../../src/platform/host/images.ts';
import { closeServer, listenOnLoopback, portOf } from '../server/loopback_server.ts';
import type { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
import type { ImageCacheOptions } from './image_cache.ts';
import { ImageCache } from './image_cache.ts';
import { imageType } from './image_type.ts';

/** Pictures come from strangers, and an SVG opened as a page could run scripts as ours. */
const SAFE_HEADERS = {
  'content-security-policy':
    "default-src 'none'; style-src 'unsafe-inline'; img-src data:; sandbox",
  'x-content-type-options': 'nosniff',
};

export async function createImages(
  folder: string,
  http: HostHttp,
  access?: PageAccess,
  options?: ImageCacheOptions,
): Promise<Running<HostImages>> {
  const cache = await ImageCache.open(folder, http, options);
  const ending = new AbortController();
  // Holds the promise, not the server, so that two first calls at the same time share one server.
  let server: Promise<Server> | undefined;

  return {
    async origin() {
      // After `close` nobody would close a server started here.
      ending.signal.throwIfAborted();
      server ??= listenOnLoopback(
        (request, response) => void answer(request, response, cache, access),
      );
      const port = portOf(await server);
      // Without `access` there is still an origin, but `answer` then refuses each request with
      // 403.
      return access?.originAt(port) ?? `http://127.0.0.1:${port}`;
    },
    async prefetch(request) {
      await cache.get(request, ending.signal);
    },
    clear: () => cache.clear(),
    async close() {
      ending.abort();
      if (server) await closeServer(await server);
      await cache.close();
    },
  };
}

async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  cache: ImageCache,
  access?: PageAccess,
): Promise<void> {
  const asked = access?.askedFor(request);
  if (!access || !asked) {
    response.writeHead(403).end();
    return;
  }
  // Refusals from here on carry these headers too, so the page can read their status. The 403
  // above goes without them.
  const headers = { ...access.crossOriginHeaders, ...SAFE_HEADERS };
  const refuse = (status: number): void => {
    response.writeHead(status, { ...headers, 'cache-control': 'no-store' }).end();
  };
  const wanted = wantedImage(asked);
  if (!wanted) {
    refuse(400);
    return;
  }

  const leaving = new AbortController();
  // This also fires after a complete answer, when `cache.get` has long settled and the abort
  // changes nothing.
  response.on('close', () => leaving.abort());
  try {
    const content = await cache.get(wanted, leaving.signal);
    response.writeHead(200, {
      ...headers,
      'content-type': imageType(content),
      'content-length': content.length,
      'cache-control': 'private, max-age=86400',
    });
    response.end(content);
  } catch {
    // Any failure to get the picture ends here, also when the browser has left. `no-store` lets
    // the next view ask again.
    refuse(502);
  }
}

/** Reads what `imageAddress` wrote. */
function wantedImage({ pathname, searchParams }: URL): ImageRequest | undefined {
  const url = searchParams.get('url');
  if (pathname !== '/image' || !url) return undefined;
  try {
    // Missing headers count as none. Text that isn't JSON throws, and the request is answered with
    // 400.
    const headers: unknown = JSON.parse(searchParams.get('headers') ?? '{}');
    return isTexts(headers) ? { url, headers } : undefined;
  } catch {
    return undefined;
  }
}

/**
 * An empty object passes. `null` needs its own check because its `typeof` is `object` too.
 */
function isTexts(value: unknown): value is Record<string, string> {
  return (
    typeof value === 'object' &&
    value !== null &&
    Object.values(value).every((text) => typeof text === 'string')
  );
}
