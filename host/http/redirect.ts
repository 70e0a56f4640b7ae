import type { IncomingMessage } from 'node:http';
import type { Exchange } from './exchange.ts';
import { utf8Text } from './header_text.ts';
import type { HttpAddress } from './http_address.ts';
import { resolveHttpAddress } from './http_address.ts';

const REDIRECTS = new Set([301, 302, 303, 307, 308]);
const SECRET_HEADER = /authorization|cookie|token|api-?key|secret|^host$/i;
const BODY_HEADER = /^(content-.*|transfer-encoding)$/i;

/** The request that an answer sends us on to, if it does. */
export function redirectOf(sent: Exchange, answer: IncomingMessage): Exchange | undefined {
  const { location } = answer.headers;
  const status = answer.statusCode ?? 0;
  if (!location || !REDIRECTS.has(status)) return undefined;
  const address = destination(sent.address, utf8Text(location));
  if (!address) return undefined;
  const headers = isSameOwner(sent.address, address)
    ? sent.headers
    : withoutHeaders(sent.headers, SECRET_HEADER);
  return becomesGet(status, sent.method)
    ? {
        ...sent,
        address,
        method: 'GET',
        body: undefined,
        headers: withoutHeaders(headers, BODY_HEADER),
      }
    : { ...sent, address, headers };
}

/** None when it leads out of the web; then the caller sees the redirect itself. */
function destination(from: HttpAddress, location: string): HttpAddress | undefined {
  try {
    return resolveHttpAddress(from, location);
  } catch {
    return undefined;
  }
}

function becomesGet(status: number, method: Exchange['method']): boolean {
  if (status === 303) return method !== 'HEAD';
  return status < 303 && method === 'POST';
}

/** The same server, or the same host that asks for its encrypted door. */
function isSameOwner(from: HttpAddress, to: HttpAddress): boolean {
  if (from.host !== to.host) return false;
  const isSameDoor = from.scheme === to.scheme && from.port === to.port;
  return isSameDoor || (from.port === 80 && to.scheme === 'https' && to.port === 443);
}

function withoutHeaders(headers: Exchange['headers'], unwanted: RegExp): Exchange['headers'] {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !unwanted.test(name)));
}
