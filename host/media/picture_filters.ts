import type { PlainData } from '../../src/platform/host/plain_data.ts';

/** Television in half pictures has combs else. Others stay as they are: a channel may change at any time. */
export const DEINTERLACING = 'bwdif=mode=send_field:deint=interlaced';

const BRIGHT_TRANSFERS: readonly PlainData[] = ['pq', 'hlg'];

/**
 * libmpv's software renderer takes HDR for ordinary video and burns it out to white. White paper has
 * 203 nits there; the picture is made small first, since all of this is reckoned by the processor.
 */
const TONE_MAPPING = `lavfi=[${[
  "scale='min(1920,iw)':-2:flags=fast_bilinear",
  'zscale=t=linear:npl=203',
  'format=gbrpf32le',
  'zscale=p=bt709',
  'tonemap=mobius:desat=0',
  'zscale=t=bt709:m=bt709:r=tv',
  'format=yuv420p',
].join(',')}]`;

/** By clockwise degrees. */
const TURNS = new Map<PlainData | undefined, string>([
  [90, 'transpose=clock'],
  [180, 'lavfi=[hflip,vflip]'],
  [270, 'transpose=cclock'],
]);

/** What a film needs to stand upright, by the property "track-list": phones only mark how they were held. */
export function turnFor(tracks: PlainData): string | undefined {
  for (const track of Array.isArray(tracks) ? (tracks as PlainData[]) : []) {
    if (isObject(track) && 'demux-rotation' in track) return TURNS.get(track['demux-rotation']);
  }
  return undefined;
}

/** What pictures need instead, by the property "video-params". */
export function otherFilterFor(parameters: PlainData): string | undefined {
  if (isHdr(parameters)) return TONE_MAPPING;
  const format = isObject(parameters) && 'pixelformat' in parameters && parameters.pixelformat;
  // So graphics cards give 10 bits, which no half pictures have: each would be converted for nothing.
  return format === 'p010' ? '' : undefined;
}

/** Asks the properties "video-params" and "video-out-params". */
export function isHdr(parameters: PlainData): boolean {
  return (
    isObject(parameters) &&
    'gamma' in parameters &&
    BRIGHT_TRANSFERS.includes(parameters.gamma ?? null)
  );
}

function isObject(data: PlainData): data is Extract<PlainData, object> {
  return typeof data === 'object' && data !== null;
}
