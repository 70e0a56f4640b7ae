import { enumeration } from '../../core/enumeration/enumeration.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';

/** How a native player is told of a protocol. */
export const StreamProtocolTexts = enumeration<StreamProtocol>('StreamProtocol', {
  hlsManifest: 'hls',
  mpegTs: 'mpegTs',
  progressive: 'progressive',
  unknown: 'unknown',
});
