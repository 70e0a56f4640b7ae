import type { Address } from '../../platform/address/address.ts';

/** A playlist or an addon may name anything, also a file of this device. */
const NETWORK_SCHEMES = new Set([
  'http',
  'https',
  'rtsp',
  'rtsps',
  'rtmp',
  'rtmps',
  'rtp',
  'srtp',
  'udp',
  'srt',
]);

export function isPlayableAddress(address: Address): boolean {
  return NETWORK_SCHEMES.has(address.scheme);
}
