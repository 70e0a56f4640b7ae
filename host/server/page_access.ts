import { randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { addressOf } from './loopback_server.ts';
import { isSameSecret } from './same_secret.ts';

/** What a listening process of ours must know to tell our page from everybody else. */
export interface PageAccessKeys {
  /** The port that serves the page; images and films have ports of their own. */
  readonly pagePort: number;
  readonly secret: string;
  /** Begins every address of ours that gives more than the page's own files. */
  readonly key: string;
}

/**
 * Who may ask: only our own page, known by its cookie, its Host and its Origin, and by a key. A browser
 * shows the cookie to any program of this machine whose page is visited, but the key only to our port.
 */
export class PageAccess {
  constructor(readonly keys: PageAccessKeys) {}

  static forPage(pagePort: number): PageAccess {
    return new PageAccess({ pagePort, secret: newSecret(), key: newSecret() });
  }

  get pageOrigin(): string {
    return `http://127.0.0.1:${this.keys.pagePort}`;
  }

  /** Cookies don't know ports, so the name says whose it is. */
  get cookie(): string {
    return `orvy_${this.keys.pagePort}=${this.keys.secret}`;
  }

  /** False when a foreign name was made to point at this machine. */
  isAddressed(request: IncomingMessage): boolean {
    return request.headers.host === `127.0.0.1:${request.socket.localPort}`;
  }

  /** The part in front of all addresses on one of our ports. */
  originAt(port: number): string {
    return `http://127.0.0.1:${port}/${this.keys.key}`;
  }

  /** What our page asks for, without the key; none for anybody else. */
  askedFor(request: IncomingMessage): URL | undefined {
    const address = addressOf(request);
    const [, key = '', ...path] = address.pathname.split('/');
    if (!this.admits(request) || !isSameSecret(key, this.keys.key)) return undefined;
    address.pathname = path.join('/');
    return address;
  }

  /** Enough for the files of the page, which are no secret. */
  admits(request: IncomingMessage): boolean {
    return (
      this.isAddressed(request) &&
      this.hasCookie(request.headers.cookie ?? '') &&
      this.comesFromPage(request)
    );
  }

  /** Lets the page read answers of our other ports. */
  get crossOriginHeaders(): Record<string, string> {
    return {
      'access-control-allow-origin': this.pageOrigin,
      'access-control-allow-credentials': 'true',
      vary: 'origin',
    };
  }

  private hasCookie(header: string): boolean {
    return header.split(';').some((cookie) => isSameSecret(cookie.trim(), this.cookie));
  }

  private comesFromPage({ headers, method }: IncomingMessage): boolean {
    if (headers.origin) return headers.origin === this.pageOrigin;
    const site = headers['sec-fetch-site'];
    return method === 'GET' && (site === 'same-origin' || site === 'none');
  }
}

function newSecret(): string {
  return randomBytes(32).toString('hex');
}
