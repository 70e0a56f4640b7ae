/*
 * Opens a loopback server whose answers are endless streams of pictures rather than finished
 * files. A request passes the access check first, then its query is read, and only then does the
 * viewer get the open answer. From there on, writing and ending it is the viewer's part.
 */
import type { ServerResponse } from 'node:http';
import type { PictureFit, PictureRequest } from '../../../src/platform/host/picture_stream.ts';
import { listenOnLoopback, portOf } from '../../server/loopback_server.ts';
import type { PageAccess } from '../../server/page_access.ts';

const MAX_SIDE = 8192;

/** Hands on what each admitted page asks for, with the answer to fill; ends with the port. */
export async function servePictures(
  access: PageAccess,
  onViewer: (request: PictureRequest, response: ServerResponse) => void,
): Promise<number> {
  const server = await listenOnLoopback((request, response) => {
    const asked = access.askedFor(request);
    const wanted = asked && readRequest(asked.searchParams);
    if (!asked) response.writeHead(403).end();
    else if (!wanted) response.writeHead(400, access.crossOriginHeaders).end();
    else {
      // The status goes out before any picture exists, so later trouble can't change it.
      response.writeHead(200, {
        ...access.crossOriginHeaders,
        'content-type': 'application/octet-stream',
        'cache-control': 'no-store',
      });
      onViewer(wanted, response);
    }
  });
  return portOf(server);
}

function readRequest(query: URLSearchParams): PictureRequest | undefined {
  // A missing side becomes 0 here and text becomes NaN; isSide refuses both, as it does 640.5.
  const width = Number(query.get('width'));
  const height = Number(query.get('height'));
  const fit = query.get('fit') ?? '';
  return isSide(width) && isSide(height) && isFit(fit) ? { width, height, fit } : undefined;
}

function isSide(length: number): boolean {
  return Number.isInteger(length) && length > 0 && length <= MAX_SIDE;
}

function isFit(fit: string): fit is PictureFit {
  return fit === 'contain' || fit === 'cover' || fit === 'fill';
}
