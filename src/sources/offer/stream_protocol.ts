/*
 * Names the ways a stream can be delivered and tells one from the ending of an address's path; any
 * ending but .m3u8 or .ts counts as progressive.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { Address } from '../../platform/address/address.ts';
import { withoutHeaders } from './stream_request.ts';

export const StreamProtocol = enumeration('StreamProtocol', [
  'hlsManifest',
  'mpegTs',
  'progressive',
  'unknown',
]);
export type StreamProtocol = ValueOf<typeof StreamProtocol>;

export function streamProtocolOfUrl(url: Address): StreamProtocol {
  // Headers go first: in "a.m3u8|Referer=x" they would hide the ending.
  const path = withoutHeaders(url).path.toLowerCase();
  if (path.endsWith('.m3u8')) return 'hlsManifest';
  return path.endsWith('.ts') ? 'mpegTs' : 'progressive';
}
