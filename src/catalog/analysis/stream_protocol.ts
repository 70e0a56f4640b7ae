/*
 * Tells the protocol by the ending of the path alone, in any case of letters: "/a.M3U8" gives
 * 'hlsManifest'.
 */
import type { StreamProtocol } from '../../app/enumerations/sources.ts';
import type { Address } from '../../platform/address/address.ts';

export function streamProtocolOfUrl(url: Address): StreamProtocol {
  const path = url.path.toLowerCase();
  if (path.endsWith('.m3u8')) return 'hlsManifest';
  return path.endsWith('.ts') ? 'mpegTs' : 'progressive';
}
