/*
 * Loads a picture into memory and returns it only if the status is 200, it stays within 32 MB, its
 * type is recognised and it has no more than 50 million pixels.
 */
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { ImageRequest } from '../../src/platform/host/images.ts';
import { imageType } from './image_type.ts';
import { picturePixels } from './picture_pixels.ts';

const LIMITS = { connectMs: 8_000, headMs: 15_000, chunkMs: 15_000, totalMs: 60_000 };
const MAX_BYTES = 32 * 1024 * 1024;
/** A browser unpacks all of a picture, however small it is shown: these are 200 MB. */
const MAX_PIXELS = 50_000_000;

export async function downloadImage(
  http: HostHttp,
  { url, headers }: ImageRequest,
  signal: AbortSignal,
): Promise<Buffer> {
  const { status, body } = await http.send({ url, headers, limits: LIMITS, gzip: true }, signal);
  if (status !== 200) {
    // The unread body would otherwise keep its connection busy.
    await body.cancel();
    throw new Error(`The server of the picture answered ${status}.`);
  }
  const chunks: Uint8Array[] = [];
  let length = 0;
  // Leaving the loop early closes the connection.
  for await (const chunk of body) {
    length += chunk.length;
    // Counts unpacked bytes as they come in, so a small gzip body that swells is stopped early,
    // whatever length was announced.
    if (length > MAX_BYTES) throw new Error('The picture is too large.');
    chunks.push(chunk);
  }
  const content = Buffer.concat(chunks);
  // The size in pixels is asked for only once the content is known to be a picture.
  if (!imageType(content)) throw new Error('The answer is no picture.');
  if (picturePixels(content) > MAX_PIXELS) throw new Error('The picture has too many pixels.');
  return content;
}
