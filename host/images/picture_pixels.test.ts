/*
 * Checks that the size of each picture format is found in its first bytes, and that a head cut
 * short never yields more than the true size.
 */
import { expect, test } from 'vitest';
import { picturePixels } from './picture_pixels.ts';

/** Real pictures of 30 × 20 pixels, as far as their size stands in them. */
test.each([
  ['PNG', 'iVBORw0KGgoAAAANSUhEUgAAAB4AAAAU'],
  [
    'JPEG',
    '/9j/4AAQSkZJRgABAgAAAQABAAD//gAQTGF2YzU5LjM3LjEwMAD/2wBDAAgEBAQEBAUFBQUFBQYGBgYGBgYGBgYGBgYHBwcICAgHBwcGBgcHCAgICAkJCQgICAgJCQoKCgwMCwsODg4RERT/xABNAAEBAAAAAAAAAAAAAAAAAAAABgEBAQEAAAAAAAAAAAAAAAAAAAYHEAEAAAAAAAAAAAAAAAAAAAAAEQEAAAAAAAAAAAAAAAAAAAAA/8AAEQgAFAAe',
  ],
  ['GIF', 'R0lGODlhHgAUAA=='],
  ['JPEG with other bytes between its parts', '/9j/4AAEAAARIjP//9D/wAARCAAUAB4='],
  ['GIF that grows with its first frame', 'R0lGODlhAQABAIAAAAAAAAAAACH5BAAAAAAALAoACgAUAAoA'],
  ['BMP', 'Qk1mBwAAAAAAADYAAAAoAAAAHgAAABQAAAA='],
  ['plain WebP', 'UklGRkwAAABXRUJQVlA4IEAAAABQAwCdASoeABQA'],
  ['lossless WebP', 'UklGRhoAAABXRUJQVlA4TA0AAAAvHcAEEA=='],
  ['extended WebP', 'UklGRlwAAABXRUJQVlA4WAoAAAAQAAAAHQAAEwAA'],
  [
    'AVIF',
    'AAAAIGZ0eXBhdmlmAAAAAGF2aWZtaWYxbWlhZk1BMUEAAAD5bWV0YQAAAAAAAAAvaGRscgAAAAAAAAAAcGljdAAAAAAAAAAAAAAAAFBpY3R1cmVIYW5kbGVyAAAAAA5waXRtAAAAAAABAAAAHmlsb2MAAAAARAAAAQABAAAAAQAAASEAAAAlAAAAKGlpbmYAAAAAAAEAAAAaaW5mZQIAAAAAAQAAYXYwMUNvbG9yAAAAAGppcHJwAAAAS2lwY28AAAAUaXNwZQAAAAAAAAAeAAAAFA==',
  ],
  ['icon', 'AAABAAEAAAAAAAAAAAAAAAAAFgAAAIlQTkcNChoKAAAADUlIRFIAAAAeAAAAFA=='],
])('the size of a %s is read from its head', (_, head) => {
  const bytes = Buffer.from(head, 'base64');
  // 30 × 20.
  expect(picturePixels(bytes)).toBe(600);
  // After 20 bytes a GIF has already told its size, in bytes 6 to 9, while a PNG has its height
  // from byte 20 on, so reading it throws and counts as 0. Hence a limit and not a fixed number.
  expect(picturePixels(bytes.subarray(0, 20))).toBeLessThanOrEqual(600);
});
