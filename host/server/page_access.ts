import { randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { isSameSecret } from './same_secret.ts';

/** What a listening process of ours must know to tell our page from everybody else. */
export interface PageAccessKeys {
  /** The port that serves the page; images and films have ports of their own. */
  readonly pagePort: number;
  readonly secret: string;
}

/** Who may ask: only our own page, known by its cookie, its Host and its Origin. */
export class PageAccess {
  constructor(readonly keys: PageAccessKeys) {}

  static forPage(pagePort: number): PageAccess {
    return new PageAccess({ pagePort, secret: randomBytes(32).toString('hex') });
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
