/*
 * Checks the size of drawn pictures for views and films of various shapes, including both pixel
 * limits.
 */
import { expect, test } from 'vitest';
import { pictureSize } from './picture_size.ts';

const HD = { width: 1920, height: 1080 };

// The small film may have 1280 × 720 = 921,600 pixels, but its view has 2,073,600. The root of
// their ratio is 2/3, which shrinks 1920 × 1080 to 1280 × 720.
test.each([
  ['a film as large as its view', HD, 'contain', HD, HD],
  [
    'no bars around a wide film',
    HD,
    'contain',
    { width: 1920, height: 800 },
    { width: 1920, height: 800 },
  ],
  [
    'no bars on an upright phone',
    { width: 1170, height: 2532 },
    'contain',
    HD,
    { width: 1170, height: 658 },
  ],
  [
    'a part of the film that covers its view',
    { width: 500, height: 1000 },
    'cover',
    HD,
    { width: 500, height: 1000 },
  ],
  [
    'no more than the page can take',
    { width: 3840, height: 2160 },
    'contain',
    { width: 3840, height: 2160 },
    HD,
  ],
  [
    'a small film no larger than its subtitles need',
    HD,
    'contain',
    { width: 640, height: 360 },
    { width: 1280, height: 720 },
  ],
] as const)('draws %s', (_name, view, fit, film, size) => {
  expect(pictureSize({ ...view, fit }, film)).toEqual(size);
});
