import { imageType } from './image_type.ts';

const PNG = Buffer.from('\x89PNG', 'latin1');

/** How many pixels a picture says it has, read from its head alone. */
const PIXELS_OF: Readonly<Record<string, (bytes: Buffer) => number>> = {
  'image/png': (bytes) => bytes.readUInt32BE(16) * bytes.readUInt32BE(20),
  'image/gif': gifPixels,
  'image/bmp': (bytes) => Math.abs(bytes.readInt32LE(18) * bytes.readInt32LE(22)),
  'image/jpeg': jpegPixels,
  'image/webp': webpPixels,
  'image/avif': avifPixels,
  'image/x-icon': iconPixels,
};

/** None for a drawing, and for a picture whose head says nothing that could be read. */
export function picturePixels(content: Uint8Array): number {
  const bytes = Buffer.from(content.buffer, content.byteOffset, content.byteLength);
  try {
    return PIXELS_OF[imageType(content) ?? '']?.(bytes) ?? 0;
  } catch {
    // A head that is cut short: no browser shows it either.
    return 0;
  }
}

/** Browsers enlarge a picture to its first frame. */
function gifPixels(bytes: Buffer): number {
  const colours = bytes[10] ?? 0;
  let at = 13 + (colours & 0x80 ? 6 << (colours & 7) : 0);
  // Comments and the like stand in front of the frame.
  while (bytes[at] === 0x21) {
    at += 2;
    for (let length = bytes[at]; length; length = bytes[at]) at += 1 + length;
    at++;
  }
  const hasFrame = bytes[at] === 0x2c;
  const edge = (place: number): number =>
    hasFrame ? bytes.readUInt16LE(at + place) + bytes.readUInt16LE(at + place + 4) : 0;
  return Math.max(bytes.readUInt16LE(6), edge(1)) * Math.max(bytes.readUInt16LE(8), edge(3));
}

function jpegPixels(bytes: Buffer): number {
  for (let at = 2; at < bytes.length;) {
    const marker = bytes.readUInt8(at + 1);
    // Browsers pass over whatever stands between two parts.
    if (bytes[at] !== 0xff || marker === 0 || marker === 0xff) {
      at++;
      continue;
    }
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return bytes.readUInt16BE(at + 5) * bytes.readUInt16BE(at + 7);
    const isAlone = marker === 0x01 || (marker >= 0xd0 && marker <= 0xd7);
    at += isAlone ? 2 : 2 + bytes.readUInt16BE(at + 2);
  }
  return 0;
}

function webpPixels(bytes: Buffer): number {
  const kind = bytes.toString('latin1', 12, 16);
  if (kind === 'VP8X') return (bytes.readUIntLE(24, 3) + 1) * (bytes.readUIntLE(27, 3) + 1);
  if (kind === 'VP8L') {
    const sizes = bytes.readUInt32LE(21);
    return ((sizes & 0x3fff) + 1) * (((sizes >>> 14) & 0x3fff) + 1);
  }
  return (bytes.readUInt16LE(26) & 0x3fff) * (bytes.readUInt16LE(28) & 0x3fff);
}

/** Its parts have sizes of their own. */
function avifPixels(bytes: Buffer): number {
  let pixels = 0;
  for (let at = bytes.indexOf('ispe'); at !== -1; at = bytes.indexOf('ispe', at + 4)) {
    pixels = Math.max(pixels, bytes.readUInt32BE(at + 8) * bytes.readUInt32BE(at + 12));
  }
  return pixels;
}

/** Only a PNG in it can be large. */
function iconPixels(bytes: Buffer): number {
  const starts = Array.from({ length: bytes.readUInt16LE(4) }, (_, index) =>
    bytes.readUInt32LE(6 + 16 * index + 12),
  );
  const pictures = starts
    .map((start) => bytes.subarray(start))
    .filter((picture) => picture.subarray(0, PNG.length).equals(PNG));
  return Math.max(0, ...pictures.map(picturePixels));
}
