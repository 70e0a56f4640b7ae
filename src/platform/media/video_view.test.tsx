/*
 * Shows a real view in a page, with a host of three plain functions and a stream that is a data
 * address. Pictures thus run the whole way through the worker to the canvas without a server. Both
 * tests wait for results by polling, as the worker answers in its own time.
 */
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { Host } from '../host/host.ts';
import { PICTURE_HEAD_BYTES, writePictureHead } from '../host/picture_stream.ts';
import { MediaEngine } from './media_engine.ts';
import { VideoView } from './video_view.tsx';

/**
 * The fourth byte is 0 here but 255 is expected on the canvas, so the worker's filling of it is
 * tested too.
 */
const RED = [200, 10, 10, 0];
const BLACK = [0, 0, 0, 255];

/** A stream that holds one red picture of an opening; what is added to its address means nothing. */
function redPicture(opening: number): string {
  const bytes = new Uint8Array(PICTURE_HEAD_BYTES + 4 * 4);
  writePictureHead(new DataView(bytes.buffer), { width: 2, height: 2, opening, number: 1 });
  for (let pixel = 0; pixel < 4; pixel++) bytes.set(RED, PICTURE_HEAD_BYTES + pixel * 4);
  // The closing `#` makes whatever follows a fragment, which is no part of the data.
  return `data:application/octet-stream;base64,${btoa(String.fromCharCode(...bytes))}#`;
}

/**
 * A canvas handed to a worker gives no context here, but it can still be drawn into another.
 * Shrinking it to one pixel is enough for pictures of a single colour.
 */
function colourOf(canvas: HTMLCanvasElement): number[] {
  const context = new OffscreenCanvas(1, 1).getContext('2d')!;
  context.drawImage(canvas, 0, 0, 1, 1);
  return [...context.getImageData(0, 0, 1, 1).data];
}

function showView() {
  const media = {
    create: async () => 1,
    open: async () => undefined,
    pictures: async () => redPicture(1),
  };
  const engine = new MediaEngine({ media, listen: () => () => undefined } as unknown as Host);
  const parent = document.body.appendChild(document.createElement('div'));
  const root = createRoot(parent);
  root.render(<VideoView engine={engine} style={{ width: 100, height: 100 }} />);
  return { engine, parent, root };
}

test('a view shows the picture of the present opening, is black for the next, and leaves nothing', async () => {
  const { engine, parent, root } = showView();
  const canvas = await vi.waitUntil(() => parent.querySelector('canvas'));
  expect(canvas.getBoundingClientRect()).toMatchObject({ width: 100, height: 100 });

  await engine.open({ url: 'http://partner.test/film' });
  await vi.waitFor(() => expect(colourOf(canvas)).toEqual([200, 10, 10, 255]));
  // The stream still names opening 1, so nothing is drawn over the black of this next one.
  await engine.open({ url: 'http://partner.test/next' });
  await vi.waitFor(() => expect(colourOf(canvas)).toEqual(BLACK));

  root.unmount();
  expect(parent.childElementCount).toBe(0);
  parent.remove();
});

test('a view on a scaled page asks for all pixels that the screen has', async () => {
  // This changes the number but not the real box, so the 200 must come from the view's own
  // product, 100 × 2.
  vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(2);
  // Set before the view exists, so that its first orders are seen as well.
  const orders = vi.spyOn(Worker.prototype, 'postMessage');
  const { parent, root } = showView();
  const address = expect.stringContaining('width=200&height=200') as string;
  await vi.waitFor(() => expect(orders).toHaveBeenCalledWith({ kind: 'stream', address }, []));
  root.unmount();
  parent.remove();
  vi.restoreAllMocks();
});
