/*
 * Checks how addresses are rewritten to a fitting size and which of them get request headers.
 */
import { expect, test } from 'vitest';
import { imageRequestHeaders, tmdbImageUrlForWidth } from './tmdb_image_url.ts';

const HOST = 'https://image.tmdb.org/t/p';

// The next width up is taken: 600.5 passes over 500 and gets 780, while 1281 exceeds the widest,
// 1280, and keeps the original. A size that is already named, such as w342, stays even for 1200
// pixels.
test.each([
  [`${HOST}/original/a.jpg`, 500, `${HOST}/w500/a.jpg`],
  [`${HOST}/original/a.jpg`, 600.5, `${HOST}/w780/a.jpg`],
  [`${HOST}/original/a.jpg`, 1281, `${HOST}/original/a.jpg`],
  [`${HOST}/original/a.jpg`, undefined, `${HOST}/original/a.jpg`],
  [`${HOST}/w342/a.jpg`, 1200, `${HOST}/w342/a.jpg`],
  ['http://www.themoviedb.org/t/p/w342//a.jpg', 100, `${HOST}/w342/a.jpg`],
  ['http://panel.example/t/p/original/a.jpg', 100, 'http://panel.example/t/p/original/a.jpg'],
])('%s drawn %s pixels wide', (url, width, expected) => {
  expect(tmdbImageUrlForWidth(url, width)).toBe(expected);
});

test('only the picture server of the film database is asked for its small format', () => {
  expect(imageRequestHeaders(`${HOST}/w342/a.jpg`)).toEqual({ Accept: 'image/webp,image/*;q=0.8' });
  expect(imageRequestHeaders('http://panel.example/a.jpg')).toBeUndefined();
});
