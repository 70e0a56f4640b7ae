import type { Address } from '../../../platform/address/address.ts';
import { isKnownHost } from './known_hosts.ts';
import { dropSecretSegments, looksLikeSecretSegment } from './log_address.ts';

/** Such files are called like what they show, unless a number tells them apart. */
const NAMED_MEDIA =
  /^(?!\d+\.).*(\.(?:avi|flv|m2ts|m3u8|m4v|mkv|mov|mp3|mp4|mpe?g|mpd|ts|webm|wmv))$/i;
/** Of a title, where the film database is asked by way of a backend that nobody knows. */
const BARE_NUMBER = /^\d+$/;
const STREAM_PATH = /^\/(live|movie|series)\/([^/]+)\/([^/]+)\/(.+)$/;

/** An address as crash reports show it: of users' own servers only the last part of the path stays. */
export function redactUrlHost(address: Address): string {
  const { host, port, path } = address;
  const scheme = address.scheme && `${address.scheme}://`;
  if (host !== '' && !isKnownHost(host)) {
    const last = path.split('/').findLast((segment) => segment !== '');
    if (last === undefined) return `${scheme}[source-host]`;
    const shown =
      looksLikeSecretSegment(last) || last.includes('%20') || BARE_NUMBER.test(last)
        ? '***'
        : last.replace(NAMED_MEDIA, '***$1');
    return `${scheme}[source-host]/…/${shown}`;
  }
  return scheme + host + (port === undefined ? '' : `:${port}`) + redactReportStreamPath(path);
}

function redactReportStreamPath(path: string): string {
  return STREAM_PATH.test(path)
    ? path.replace(STREAM_PATH, '/$1/***/***//$4')
    : dropSecretSegments(path);
}
