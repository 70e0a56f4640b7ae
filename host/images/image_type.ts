/** What may stand in front of an SVG's first element; each part matches in one way only. */
const XML_PREAMBLE =
  /^(\s|<\?[^>]*>|<!--((?!-->)[^])*-->|<!DOCTYPE[^>[]*(\[[^\]]*\]\s*)?>)*(?=<svg[\s>])/i;
const SVG_HEAD_BYTES = 4096;

/** First bytes of the picture formats that a browser shows, in hexadecimal. */
const SIGNATURES: readonly (readonly [type: string, start: RegExp])[] = [
  ['image/png', /^89504e470d0a1a0a/],
  ['image/jpeg', /^ffd8ff/],
  ['image/gif', /^474946383[79]61/],
  ['image/webp', /^52494646.{8}57454250/],
  ['image/avif', /^.{8}66747970617669(66|73)/],
  ['image/bmp', /^424d.{8}00000000/],
  ['image/x-icon', /^00000100/],
];

/** What the bytes are, since servers often name a wrong type; none when they are no picture. */
export function imageType(content: Uint8Array): string | undefined {
  const bytes = Buffer.from(content.buffer, content.byteOffset, content.byteLength);
  const start = bytes.toString('hex', 0, 16);
  const known = SIGNATURES.find(([, signature]) => signature.test(start));
  if (known) return known[0];
  const text = bytes.toString('utf8', 0, SVG_HEAD_BYTES).replace(/^\uFEFF/, '');
  return XML_PREAMBLE.test(text) ? 'image/svg+xml' : undefined;
}
