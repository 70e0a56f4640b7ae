/** How a picture fills its view. */
export type PictureFit = 'contain' | 'cover' | 'fill';

/** The size of the view in pixels of the screen. */
export interface PictureRequest {
  readonly width: number;
  readonly height: number;
  readonly fit: PictureFit;
}

export interface PictureHead {
  readonly width: number;
  readonly height: number;
  readonly opening: number;
  /** Counts all pictures of the film, also those that were dropped on the way. */
  readonly number: number;
}

/** Each picture is its head and then its pixels: red, green, blue and one byte without meaning. */
export const PICTURE_HEAD_BYTES = 16;

/**
 * The address of an endless stream of pictures, which a newer stream of the same player ends. A
 * picture has no bars: it may be smaller than the view, but never has another shape.
 */
export function pictureStreamAddress(address: string, request: PictureRequest): string {
  const { width, height, fit } = request;
  return `${address}?width=${width}&height=${height}&fit=${fit}`;
}

export function writePictureHead(target: DataView, head: PictureHead): void {
  target.setUint32(0, head.width, true);
  target.setUint32(4, head.height, true);
  target.setUint32(8, head.opening, true);
  target.setUint32(12, head.number, true);
}

export function readPictureHead(source: DataView): PictureHead {
  return {
    width: source.getUint32(0, true),
    height: source.getUint32(4, true),
    opening: source.getUint32(8, true),
    number: source.getUint32(12, true),
  };
}
