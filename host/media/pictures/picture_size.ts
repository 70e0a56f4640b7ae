import type { PictureRequest } from '../../../src/platform/host/picture_stream.ts';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** Subtitles stay sharp on a small film. */
const MIN_LIMIT = 1280 * 720;
/** What reaches the page without loss at 25 pictures a second. */
const MAX_LIMIT = 1920 * 1080;

/** The size to draw at: as seen in the view, but no more pixels than help. */
export function pictureSize({ width, height, fit }: PictureRequest, film: Size): Size {
  const scale = Math.min(width / film.width, height / film.height);
  const seen =
    fit === 'contain'
      ? { width: film.width * scale, height: film.height * scale }
      : { width, height };
  const limit = Math.min(MAX_LIMIT, Math.max(MIN_LIMIT, film.width * film.height));
  const shrink = Math.min(1, Math.sqrt(limit / (seen.width * seen.height)));
  return {
    width: Math.max(1, Math.round(seen.width * shrink)),
    height: Math.max(1, Math.round(seen.height * shrink)),
  };
}
