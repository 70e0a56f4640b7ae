/*
 * Rebuilds a parsed address from chosen parts for log lines, so user info and fragment drop out
 * simply by not being copied. The path is tried against the two stream forms first, and only if
 * neither fits are its segments judged one by one. The judging of segments also serves the form
 * used in crash reports.
 */
import type { Address } from '../../../platform/address/address.ts';
import { readQuery } from './read_query.ts';

const KEPT_QUERY_KEYS = new Set(['action', 'type', 'output']);
/**
 * The last group may span slashes: "/timeshift/u/p/95/a.ts" keeps "95/a.ts".
 */
const STREAM_PATH = /^\/(live|movie|series|timeshift)\/([^/]+)\/([^/]+)\/(.+)$/;
const SHORT_STREAM_PATH = /^\/[^/]+\/[^/]+\/(\d+(?:\.[A-Za-z0-9]+)?)$/;
const SHORTEST_SECRET = 24;

/** An address as log lines show it: with its host, without credentials and secrets. */
export function scrubUrl(address: Address): string {
  const scheme = address.scheme && `${address.scheme}:`;
  const port = address.port === undefined ? '' : `:${address.port}`;
  const server = hasAuthority(address) ? `//${address.host}${port}` : '';
  return scheme + server + redactLogStreamPath(address.path) + keptQuery(address);
}

function hasAuthority(address: Address): boolean {
  return /^(?:[^:/?#]*:)?\/\//.test(String(address));
}

function keptQuery(address: Address): string {
  // Keys match in any case but print as written, and values print decoded: "Type=a%20b" becomes
  // "Type=a b".
  const pairs = [...safeQueryParameters(address)]
    .filter(([key]) => KEPT_QUERY_KEYS.has(key.toLowerCase()))
    .map(([key, value]) => `${key}=${value}`);
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}

/** None when the query can't be decoded. */
export function safeQueryParameters(address: Address): ReadonlyMap<string, string> {
  try {
    return readQuery(address.query ?? '');
  } catch (error) {
    // A broken escape such as "%zz" costs the query only; the rest of the address is still shown.
    if (error instanceof URIError) return new Map();
    throw error;
  }
}

function redactLogStreamPath(path: string): string {
  const [, kind, , , rest] = STREAM_PATH.exec(path) ?? [];
  if (kind !== undefined) return `/${kind}/***/***/${rest}`;
  const [, file] = SHORT_STREAM_PATH.exec(path) ?? [];
  if (file !== undefined) return `/***/***/${file}`;
  return dropSecretSegments(path);
}

export function dropSecretSegments(path: string): string {
  return path
    .split('/')
    .map((segment) => (looksLikeSecretSegment(segment) ? '***' : segment))
    .join('/');
}

/** Whether a part of a path is more likely a token than a name. */
export function looksLikeSecretSegment(segment: string): boolean {
  if (/[=|]|%7c|%3d/i.test(segment)) return true;
  // A dot marks a file name, so a long name such as "some-very-long-film-name.mkv" stays.
  return segment.length >= SHORTEST_SECRET && !segment.includes('.');
}
