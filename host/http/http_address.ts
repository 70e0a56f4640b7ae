import { domainToASCII } from 'node:url';
import { HostError } from '../../src/platform/host/errors.ts';

/** An address in parts, its path and query worded as they were typed. */
export interface HttpAddress {
  readonly scheme: 'http' | 'https';
  readonly host: string;
  readonly port: number;
  /** Path and query as the request line carries them. */
  readonly target: string;
  /** "user:password", when it stands in front of the host. */
  readonly credentials?: string;
}

const DEFAULT_PORTS = { http: 80, https: 443 };
const ADDRESS = /^(https?):[/\\]+([^/\\?#]+)([^#]*)/i;
const AUTHORITY = /^(?:(.*)@)?(\[[0-9a-f:.]+\]|[^:@[\]]+)(?::(\d*))?$/i;

/**
 * Reads what people and playlists hold for an address. `URL` would resolve dots, turn backslashes and
 * encode marks that some servers compare letter by letter.
 */
export function parseHttpAddress(text: string): HttpAddress {
  const [, scheme = '', authority = '', rest = ''] = ADDRESS.exec(text.trim()) ?? [];
  const [, credentials, host = '', port] = AUTHORITY.exec(authority) ?? [];
  const name = host.startsWith('[') ? host.slice(1, -1) : domainToASCII(host);
  const known = scheme.toLowerCase() === 'https' ? 'https' : 'http';
  const number = port ? Number(port) : DEFAULT_PORTS[known];
  if (!scheme || !name || number < 1 || number > 65_535) {
    // The text itself may hold a password.
    throw new HostError('ADDRESS_REFUSED', 'This is not an http or https address.');
  }
  return { scheme: known, host: name, port: number, target: targetOf(rest), credentials };
}

/** The address that a "Location" value means, seen from the one that answered. */
export function resolveHttpAddress(base: HttpAddress, location: string): HttpAddress {
  const text = location.trim();
  if (/^(https?:|[a-z][a-z0-9+.-]*:\/\/)/i.test(text)) return parseHttpAddress(text);
  if (text.startsWith('//')) return parseHttpAddress(`${base.scheme}:${text}`);
  const [reference = ''] = text.split('#');
  const [path = ''] = base.target.split('?');
  const target = /^[/\\]/.test(reference)
    ? reference
    : reference.startsWith('?') || reference === ''
      ? path + reference
      : withoutDots(path.slice(0, path.lastIndexOf('/') + 1) + reference);
  return { ...base, target: targetOf(target), credentials: undefined };
}

export function httpAddressText({ scheme, host, port, target }: HttpAddress): string {
  const name = host.includes(':') ? `[${host}]` : host;
  return `${scheme}://${name}${port === DEFAULT_PORTS[scheme] ? '' : `:${port}`}${target}`;
}

/** Only blanks, control characters and letters beyond ASCII can't stand in a request line. */
function targetOf(rest: string): string {
  const target = /^[/\\]/.test(rest) ? rest : `/${rest}`;
  return Buffer.from(target)
    .toString()
    .replace(/[^\x21-\x7e]+/g, encodeURIComponent);
}

function withoutDots(target: string): string {
  const [path = '', ...query] = target.split('?');
  const kept: string[] = [];
  const parts = path.split('/').slice(1);
  for (const [index, part] of parts.entries()) {
    if (part === '..') kept.pop();
    if (part !== '.' && part !== '..') kept.push(part);
    else if (index === parts.length - 1) kept.push('');
  }
  return ['/' + kept.join('/'), ...query].join('?');
}
