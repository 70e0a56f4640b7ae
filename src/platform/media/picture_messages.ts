/** What a view tells the worker that draws for it. */
export type PictureOrder =
  | { readonly kind: 'canvas'; readonly canvas: OffscreenCanvas }
  /** Shows this stream from now on; none keeps the last picture. */
  | { readonly kind: 'stream'; readonly address: string | undefined }
  /** Turns black until this opening has a picture. */
  | { readonly kind: 'opening'; readonly opening: number };

/** Of one opening, since it began. */
export interface PictureCount {
  readonly opening: number;
  readonly shown: number;
  readonly missed: number;
}

export type PictureReport =
  /** Once a second, and at once for the first picture of an opening. */
  ({ readonly kind: 'shown' } & PictureCount) | { readonly kind: 'lost' };
