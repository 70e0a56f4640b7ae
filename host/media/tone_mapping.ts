import type { PlainData } from '../../src/platform/host/plain_data.ts';

const BRIGHT_TRANSFERS: readonly PlainData[] = ['pq', 'hlg'];

/**
 * libmpv's software renderer takes HDR for ordinary video and burns it out to white. White paper has
 * 203 nits there; the picture is made small first, since all of this is reckoned by the processor.
 */
export const TONE_MAPPING = `lavfi=[${[
  "scale='min(1920,iw)':-2:flags=fast_bilinear",
  'zscale=t=linear:npl=203',
  'format=gbrpf32le',
  'zscale=p=bt709',
  'tonemap=mobius:desat=0',
  'zscale=t=bt709:m=bt709:r=tv',
  'format=yuv420p',
].join(',')}]`;

/** Asks the properties "video-params" and "video-out-params". */
export function isHdr(parameters: PlainData): boolean {
  return (
    typeof parameters === 'object' &&
    parameters !== null &&
    'gamma' in parameters &&
    BRIGHT_TRANSFERS.includes(parameters.gamma ?? null)
  );
}
