/*
 * Draws the pictures of a fetched stream on a canvas handed over by message, and counts them.
 * Messages replace the stream or the opening while a loop reads on beside them. That loop draws
 * only pictures of the present opening, and until there is a canvas it drops them uncounted.
 */
import type { PictureOrder, PictureReport } from './picture_messages.ts';
import { PictureReader, type Picture } from './picture_reader.ts';

const REPORT_EVERY_MS = 1000;
const OPAQUE = 0xff_00_00_00;
const NO_COUNTS = { shown: 0, missed: 0, last: 0, reportedAt: 0 };

let context: OffscreenCanvasRenderingContext2D | null = null;
let stream = new AbortController();
let opening = 0;
let counts = { ...NO_COUNTS };

addEventListener('message', ({ data }: MessageEvent<PictureOrder>) => {
  switch (data.kind) {
    case 'canvas':
      context = data.canvas.getContext('2d', { alpha: false });
      break;
    case 'stream':
      stream.abort();
      // With a signal of its own for each stream, a loop that was cut off ends silently instead of
      // reporting a loss.
      stream = new AbortController();
      if (data.address !== undefined) void show(data.address, stream.signal);
      break;
    case 'opening':
      // The same opening told twice must neither blacken its picture nor restart its counts.
      if (data.opening === opening) break;
      opening = data.opening;
      counts = { ...NO_COUNTS };
      context?.clearRect(0, 0, context.canvas.width, context.canvas.height);
      break;
  }
});

async function show(address: string, signal: AbortSignal): Promise<void> {
  try {
    const response = await fetch(address, { credentials: 'include', signal });
    if (!response.ok || !response.body) throw new Error(`No pictures: ${response.status}`);
    const reader = new PictureReader(response.body);
    for (;;) {
      const picture = await reader.read();
      if (!picture) break;
      if (signal.aborted) return;
      if (picture.opening === opening) draw(picture);
    }
  } catch {
    // The view asks for a new address, whatever it was.
  }
  if (!signal.aborted) report({ kind: 'lost' });
}

function draw({ width, height, pixels, number }: Picture): void {
  if (!context) return;
  const { canvas } = context;
  // Setting a canvas's size clears it, even when the size stays the same.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  makeOpaque(pixels);
  context.putImageData(new ImageData(new Uint8ClampedArray(pixels), width, height), 0, 0);
  count(number);
}

/** Some versions of the engine leave the fourth byte empty. */
function makeOpaque(pixels: ArrayBuffer): void {
  const words = new Uint32Array(pixels);
  // The first pixel speaks for all. In little-endian order the bytes 200, 10, 10, 0 read as
  // 0x000a0ac8, which is below `OPAQUE`, so every word gets its top byte set.
  if (words.length === 0 || words[0]! >= OPAQUE) return;
  for (let index = 0; index < words.length; index++) words[index]! |= OPAQUE;
}

function count(number: number): void {
  const { last } = counts;
  // The same picture comes again when the view changes its size.
  if (number === last) return;
  counts.shown++;
  // After number 5, number 8 means two missed: 8 − 5 − 1. The first picture has none before it to
  // compare with.
  if (last > 0) counts.missed += number - last - 1;
  counts.last = number;
  const now = performance.now();
  if (now - counts.reportedAt < REPORT_EVERY_MS) return;
  counts.reportedAt = now;
  report({ kind: 'shown', opening, shown: counts.shown, missed: counts.missed });
}

function report(message: PictureReport): void {
  postMessage(message);
}
